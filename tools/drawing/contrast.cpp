/*
 * Finds texts on a stage that are hard to read against what lies behind them. The stage is drawn
 * twice through a canvas that passes everything on to the renderer, once with its texts and once
 * without, while the canvas notes where letters land and which colour they should have. The two
 * screenshots are then compared at these places, and texts below the limit for their size are
 * printed. Nothing else may change between the two drawings, because any difference near a letter
 * could be taken for a part of it.
 */
#include "contrast.h"

#include <cmath>
#include <cstdio>
#include <map>

#include "engine/scene/graphics.h"
#include "engine/scene/particles.h"
#include "engine/ui/controls.h"

namespace client {

namespace {

using namespace draw;

struct Letters {
  // Not owned. It leads from a measurement back to the node that shows the text, so the stage must
  // keep the text until the report is finished.
  const draw::Text* text = nullptr;
  std::vector<Rect> rects{};  // in pixels
  float fontSize = 0;         // in units of the stage
  Colour colour{};            // colour of the first letter
};

// Converts two opposite corners only, which suits transforms that move and enlarge, but do not
// turn or mirror.
Rect TransformRect(const Transform& transform, const Rect& rect) {
  Point from = transform(Point{rect.x, rect.y});
  Point to = transform(Point{rect.Right(), rect.Bottom()});
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

/// Draws on another canvas, but leaves out the shadows of text, or all text. Records where the letters are, except for
/// outlined text, which is always readable, and disabled text, which is dimmed on purpose.
class TextTrackingCanvas final : public Canvas {
 public:
  // The stack of transforms starts with the scale, so recorded positions are in pixels. It must be
  // the same scale that the renderer is started with.
  TextTrackingCanvas(Canvas& canvas, bool showsTexts, float scale)
      : _canvas(canvas), _showsTexts(showsTexts), _scale(scale), _transforms{Transform::Scale(scale)} {}

  const std::vector<Letters>& Texts() const { return _texts; }

  void DrawBox(const Rect& rect, const Box& box) override {
    _canvas.DrawBox(rect, box);
    constexpr float MinVeilOpacity = 0.3f;
    // Only letters recorded so far can be covered, as later ones are drawn on top. The opacity of
    // the surroundings counts too: a fill of 0.5 within a group of 0.5 gives 0.25, which hides
    // nothing.
    if (box.fill.At(0.5f, 0.5f).a * _opacities.back() > MinVeilOpacity) {
      DiscardCoveredLetters(rect);
    }
  }
  void DrawPicture(const Picture& picture, const Rect& rect, const PictureStyle& style) override {
    // Pictures may have holes, so they discard no letters here. Letters they cover are recognised
    // later by the wrong colour of their pixels.
    _canvas.DrawPicture(picture, rect, style);
  }
  void DrawText(const Text& text, Point position, const TextEffect& effect) override {
    if (_showsTexts) {
      // A shadow would differ between the two screenshots as well, and could be measured as if it
      // were a letter.
      _canvas.DrawText(text, position, {.tint = effect.tint, .outline = effect.outline});
    }
    constexpr float DimmedOpacity = 0.7f;
    bool isOutlined = effect.outline.width > 0;
    bool isDimmed = _opacities.back() < DimmedOpacity;
    if (isOutlined) {
      const Rect& bounds = text.Bounds();
      // Outlined text isn't measured, but it can still cover the letters below it.
      DiscardCoveredLetters({position.x + bounds.x, position.y + bounds.y, bounds.width, bounds.height});
    } else if (!isDimmed) {
      // A tint with several colours is reduced to the one in its middle.
      RecordLetters(text, position, effect.tint.At(0.5f, 0.5f));
    }
  }
  void PushTransform(const Transform& transform) override {
    PushState();
    _transforms.back() = _transforms.back() * transform;
    _canvas.PushTransform(transform);
  }
  void PushClip(const Rect& rect, float radius) override {
    PushState();
    _canvas.PushClip(rect, radius);
  }
  void PushOpacity(float opacity) override {
    PushState();
    _opacities.back() *= opacity;
    _canvas.PushOpacity(opacity);
  }
  void PushGroup(float opacity) override {
    PushState();
    _opacities.back() *= opacity;
    _canvas.PushGroup(opacity);
  }
  void PushMask() override {
    PushState();
    _canvas.PushMask();
  }
  // Undoes one push of whatever kind, which works because each of them adds one entry to both
  // stacks. Pushes and pops must be balanced, or the initial entries would be lost.
  void Pop() override {
    _transforms.pop_back();
    _opacities.pop_back();
    _canvas.Pop();
  }

 private:
  // Copies the current state, so the caller can change the copy and the next Pop brings back the
  // old one.
  void PushState() {
    _transforms.push_back(_transforms.back());
    _opacities.push_back(_opacities.back());
  }

  void RecordLetters(const Text& text, Point position, const Colour& tint) {
    constexpr float LetterWidth = 0.5f;    // of a typical lowercase letter, as a fraction of the font size
    constexpr float LetterHeight = 0.55f;  // likewise
    const Transform& toPixels = _transforms.back();
    Letters letters{.text = &text};
    for (const Text::Glyph& glyph : text.Glyphs()) {
      // An emoji has colours of its own, so its pixels could not be compared with the colour of
      // the text.
      if (glyph.isEmoji) {
        continue;
      }
      Point baseline = position + glyph.origin;
      float height = LetterHeight * glyph.size;
      // The box stands on the baseline: a glyph of size 40 gives one that is 20 wide and 22 high.
      letters.rects.push_back(
          TransformRect(toPixels, {baseline.x, baseline.y - height, LetterWidth * glyph.size, height}));
      if (letters.rects.size() == 1) {
        const Colour& colour = glyph.colour;
        // The opacity becomes part of the colour, so it can later be mixed with the background in
        // one step.
        letters.colour = {colour.r * tint.r, colour.g * tint.g, colour.b * tint.b,
                          colour.a * tint.a * _opacities.back()};
      }
      // The length of the transformed x axis tells how much the text is enlarged, and dividing by
      // the scale leaves out the pixel density. Size 20, enlarged twice at scale 3, gives 20 * 6 /
      // 3 = 40.
      letters.fontSize = std::max(letters.fontSize, glyph.size * std::hypot(toPixels.xx, toPixels.xy) / _scale);
    }
    _texts.push_back(std::move(letters));
  }

  /// Removes letters that are covered by this rectangle, because nobody can read them.
  void DiscardCoveredLetters(const Rect& rect) {
    Rect rectInPixels = TransformRect(_transforms.back(), rect);
    for (Letters& letters : _texts) {
      // A letter counts as covered if its centre is. A text may lose all its letters and stay in
      // the list, and then has no contrast to measure.
      std::erase_if(letters.rects,
                    [&rectInPixels](const Rect& letter) { return rectInPixels.Contains(letter.Centre()); });
    }
  }

  Canvas& _canvas;
  bool _showsTexts;
  float _scale;
  std::vector<Transform> _transforms;
  std::vector<float> _opacities{1};
  std::vector<Letters> _texts;
};

/// Returns the relative luminance of an sRGB colour, as defined by the accessibility guidelines for the web.
float Luminance(const std::uint8_t* pixel) {
  auto linear = [](std::uint8_t channel) {
    float value = static_cast<float>(channel) / 255;
    return value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
  };
  return 0.2126f * linear(pixel[0]) + 0.7152f * linear(pixel[1]) + 0.0722f * linear(pixel[2]);
}

float ContrastRatio(const std::uint8_t* pixel, const std::uint8_t* otherPixel) {
  // The list form of minmax returns copies. With two plain arguments it would return references to
  // temporary values.
  auto [darker, lighter] = std::minmax({Luminance(pixel), Luminance(otherPixel)});
  // Ranges from 1 for equal luminance to 1.05 / 0.05 = 21 for white on black. The added 0.05 also
  // prevents a division by zero.
  return (lighter + 0.05f) / (darker + 0.05f);
}

/// Returns true if a pixel has the colour that this letter should have on its background, so that nothing covers it.
bool IsUncovered(const std::uint8_t* textPixel, const std::uint8_t* backgroundPixel, const Colour& colour) {
  constexpr float Tolerance = 16;
  auto isNear = [&colour](float actual, float background, float foreground) {
    // White at an opacity of 0.8 on black should give 204, so values between 188 and 220 are
    // accepted. Soft edges of letters mostly fall outside, which leaves the pixels with the full
    // colour.
    return std::abs(std::lerp(background, 255 * foreground, colour.a) - actual) < Tolerance;
  };
  return isNear(textPixel[0], backgroundPixel[0], colour.r) && isNear(textPixel[1], backgroundPixel[1], colour.g) &&
         isNear(textPixel[2], backgroundPixel[2], colour.b);
}

/// Returns the median contrast between the letters and their background, or nothing if they are hidden or dimmed by
/// something above them.
std::optional<float> MeasureContrast(const Letters& letters, const Picture& withText, const Picture& withoutText) {
  std::vector<float> contrasts;
  for (const Rect& rect : letters.rects) {
    // Limits the box to the picture, since text may reach beyond the screen. The same index is
    // used for both pictures, so they must have the same size.
    int left = std::max(static_cast<int>(rect.x), 0);
    int top = std::max(static_cast<int>(rect.y), 0);
    int right = std::min(static_cast<int>(rect.Right()), withText.Width());
    int bottom = std::min(static_cast<int>(rect.Bottom()), withText.Height());
    for (int y = top; y < bottom; ++y) {
      for (int x = left; x < right; ++x) {
        constexpr std::size_t BytesPerPixel = 4;
        std::size_t index = BytesPerPixel * static_cast<std::size_t>(y * withText.Width() + x);
        const std::uint8_t* textPixel = &withText.Pixels()[index];
        const std::uint8_t* backgroundPixel = &withoutText.Pixels()[index];
        // Compares red, green and blue, but not alpha.
        bool isPartOfLetter = !std::equal(textPixel, textPixel + 3, backgroundPixel);
        if (isPartOfLetter && IsUncovered(textPixel, backgroundPixel, letters.colour)) {
          contrasts.push_back(ContrastRatio(textPixel, backgroundPixel));
        }
      }
    }
  }
  constexpr std::size_t MinPixelCount = 12;  // fewer are just the edges of something else
  if (contrasts.size() < MinPixelCount) {
    return std::nullopt;
  }
  // With 12 values this is the seventh smallest. The median keeps a few odd pixels from deciding
  // the result.
  auto median = contrasts.begin() + static_cast<std::ptrdiff_t>(contrasts.size() / 2);
  std::ranges::nth_element(contrasts, median);
  return *median;
}

/// Returns the texts that are hard to read, with their contrast.
std::map<const draw::Text*, float> FindLowContrasts(const std::vector<Letters>& texts, const Picture& withText,
                                                    const Picture& withoutText) {
  constexpr float LargeFontSize = 40;
  std::map<const draw::Text*, float> lowContrasts;
  for (const Letters& letters : texts) {
    // Large letters are readable with less contrast, so they get the lower limit.
    float minContrast = letters.fontSize >= LargeFontSize ? 3 : 4.5f;
    std::optional<float> contrast = MeasureContrast(letters, withText, withoutText);
    // A text without a measurement is hidden or too small to judge, and isn't reported.
    if (contrast && *contrast < minContrast) {
      lowContrasts[letters.text] = *contrast;
    }
  }
  return lowContrasts;
}

}  // namespace

// Prints each text with too little contrast and returns true if there are none. The stage is
// changed by this: its particles stay invisible afterwards.
bool ReportLowContrastTexts(scene::Stage& stage, Renderer& renderer, const device::Screen& screen, float scale) {
  stage.Root().ForEachInTree<scene::Particles>([](const scene::Particles& confetti) {
    confetti.GetNode().SetOpacity(0);  // confetti covers a word only by chance, and only for a moment
  });
  std::vector<Letters> texts;
  auto draw = [&](bool showsTexts) {
    TextTrackingCanvas canvas(renderer, showsTexts, scale);
    renderer.Begin(screen.Width(), screen.Height(), scale, {});
    stage.Draw(canvas);
    renderer.End();
    // Either drawing gives the same list, because letters are recorded whether or not they are
    // shown. The second one simply replaces the first.
    texts = canvas.Texts();
    // Taken after the renderer has ended the frame, so the picture is complete.
    return TakeScreenshot(screen);
  };
  Picture withText = draw(true);
  Picture withoutText = draw(false);
  std::map<const draw::Text*, float> lowContrasts = FindLowContrasts(texts, withText, withoutText);
  bool hasGoodContrast = true;
  stage.Root().ForEachInTree<scene::Text>([&](const scene::Text& text) {
    // The measurements belong to drawn texts, so each node is asked whether it owns one of them.
    auto found = std::ranges::find_if(lowContrasts, [&text](const auto& entry) { return text.Owns(*entry.first); });
    auto* control = text.GetNode().FindAncestor<ui::Control>();
    // The canvas can't see that a control is disabled unless it is dimmed enough, so this is
    // checked again here. Text outside a control is always reported.
    bool isDisabled = control && !control->IsInteractable();
    if (found != lowContrasts.end() && !isDisabled) {
      std::printf("  %.1f  %s\n", found->second, text.GetText().c_str());
      hasGoodContrast = false;
    }
  });
  return hasGoodContrast;
}

}  // namespace client
