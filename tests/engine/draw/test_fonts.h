/*
 * Registers a fixed list of installed font files and hands its callers one shared set, built on
 * first use, so a change made by one test reaches the next.
 */
#pragma once

#include "engine/draw/fonts.h"

/// Fonts for Latin, Arabic, Hebrew, Thai and emoji.
struct TestFontSet : draw::Fonts {
  TestFontSet() {
    const std::string folder = "/usr/share/fonts/truetype/";
    AddFamily({{folder + "manrope/Manrope-SemiBold.ttf", 600}, {folder + "manrope/Manrope-ExtraBold.ttf", 800}});
    for (const char* script : {"Arabic", "Hebrew", "Thai"}) {
      AddFamily({{folder + "noto/NotoSans" + script + "-Regular.ttf", 600}});
    }
    AddFamily({{folder + "noto/NotoColorEmoji.ttf", 400}});
  }
};

inline draw::Fonts& TestFonts() {
  static TestFontSet fonts;
  return fonts;
}
