#pragma once

#include <string>

#include "engine/draw/fonts.h"
#include "engine/draw/picture.h"

namespace service {

/// A part of a picture, in pixels.
struct Part {
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;
};

/// A part as a WebP file, so small that no side is longer than `longest`.
std::string MakeFile(const draw::Picture& picture, Part part, int longest);

/// The face of a player without a photo: an animal on colour. It depends on the number alone; after this one they begin
/// again.
constexpr int LastAnimal = 95;
std::shared_ptr<const draw::Picture> DrawAnimal(draw::Fonts& fonts, int number);

/// An emoji, given as text, without anything around it.
std::shared_ptr<const draw::Picture> DrawEmoji(draw::Fonts& fonts, const std::string& emoji);

/// The same as a hat: the face below it is in the middle of the picture, and takes two thirds of it.
std::shared_ptr<const draw::Picture> DrawHat(draw::Fonts& fonts, const std::string& emoji);

}  // namespace service
