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
  const draw::Text* text = nullptr;
  std::vector<Rect> rects{};  // in pixels
  float fontSize = 0;         // in units of the stage
  Colour colour{};            // colour of the first letter
};

/// Draws on another canvas, but leaves out the shadows of texts, or the texts themselves. Records where their letters
/// are, except for outlined texts, which are always readable, and disabled texts, which are dimmed on purpose.
class TextTrackingCanvas final : public Canvas {
 public:
  TextTrackingCanvas(Canvas& canvas, bool showsTexts, float scale)
      : _canvas(canvas), _showsTexts(showsTexts), _scale(scale), _transforms{Transform::Scale(scale)} {}

  const std::vector<Letters>& Texts() const { return _texts; }

  void DrawBox(const Rect& rect, const Box& box) override {
    _canvas.DrawBox(rect, box);
    constexpr float MinVeilOpacity = 0.3f;
    if (box.fill.At(0.5f, 0.5f).a * _opacities.back() > MinVeilOpacity) {
      DiscardCoveredLetters(rect);
    }
  }
  void DrawPicture(const Picture& picture, const Rect& rect, const PictureStyle& style) override {
    _canvas.DrawPicture(picture, rect, style);
  }
  void DrawText(const Text& text, Point position, const TextEffect& effect) override {
    if (_showsTexts) {
      _canvas.DrawText(text, position, {.tint = effect.tint, .outline = effect.outline});
    }
    constexpr float DimmedOpacity = 0.7f;
    if (effect.outline.width > 0) {
      DiscardCoveredLetters(
          {position.x + text.Bounds().x, position.y + text.Bounds().y, text.Bounds().width, text.Bounds().height});
    }
    if (effect.outline.width > 0 || _opacities.back() < DimmedOpacity) {
      return;
    }
    const Transform& toPixels = _transforms.back();
    Letters letters{.text = &text};
    for (const Text::Glyph& glyph : text.Glyphs()) {
      if (!glyph.isEmoji) {
        Point from = toPixels(position + glyph.origin + Point{0, -0.55f * glyph.size});
        Point to = toPixels(position + glyph.origin + Point{0.5f * glyph.size, 0});
        letters.rects.push_back({from.x, from.y, to.x - from.x, to.y - from.y});
        if (letters.rects.size() == 1) {
          Colour tint = effect.tint.At(0.5f, 0.5f);
          const Colour& glyphColour = glyph.colour;
          letters.colour = {glyphColour.r * tint.r, glyphColour.g * tint.g, glyphColour.b * tint.b,
                            glyphColour.a * tint.a * _opacities.back()};
        }
        letters.fontSize = std::max(letters.fontSize, glyph.size * std::hypot(toPixels.xx, toPixels.xy) / _scale);
      }
    }
    _texts.push_back(std::move(letters));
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
  void Pop() override {
    _transforms.pop_back();
    _opacities.pop_back();
    _canvas.Pop();
  }

 private:
  void PushState() {
    _transforms.push_back(Transform(_transforms.back()));
    _opacities.push_back(float(_opacities.back()));
  }

  /// Removes letters that are covered by this rectangle, because nobody can read them.
  void DiscardCoveredLetters(const Rect& rect) {
    Point from = _transforms.back()(Point{rect.x, rect.y});
    Point to = _transforms.back()(Point{rect.Right(), rect.Bottom()});
    for (Letters& letters : _texts) {
      std::erase_if(letters.rects, [from, to](const Rect& letter) {
        return Rect{from.x, from.y, to.x - from.x, to.y - from.y}.Contains(letter.Centre());
      });
    }
  }

  Canvas& _canvas;
  bool _showsTexts;
  float _scale;
  std::vector<Transform> _transforms;
  std::vector<float> _opacities{1};
  std::vector<Letters> _texts;
};

float Luminance(const std::uint8_t* pixel) {
  auto linear = [](std::uint8_t channel) {
    float value = static_cast<float>(channel) / 255;
    return value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
  };
  return 0.2126f * linear(pixel[0]) + 0.7152f * linear(pixel[1]) + 0.0722f * linear(pixel[2]);
}

/// Returns true if a pixel has the colour that this letter should have on its background, so that nothing covers it.
bool IsUncovered(const std::uint8_t* textPixel, const std::uint8_t* groundPixel, const Colour& colour) {
  constexpr float Tolerance = 16;
  auto isNear = [&colour](float actual, float background, float foreground) {
    return std::abs(std::lerp(background, 255 * foreground, colour.a) - actual) < Tolerance;
  };
  return isNear(textPixel[0], groundPixel[0], colour.r) && isNear(textPixel[1], groundPixel[1], colour.g) &&
         isNear(textPixel[2], groundPixel[2], colour.b);
}

/// Returns the median contrast between the letters and their background, or nothing if they are hidden or dimmed by
/// something above them.
std::optional<float> MeasureContrast(const Letters& letters, const Picture& withText, const Picture& withoutText) {
  std::vector<float> contrasts;
  for (const Rect& rect : letters.rects) {
    int right = std::min(static_cast<int>(rect.Right()), withText.Width());
    int bottom = std::min(static_cast<int>(rect.y + rect.height), withText.Height());
    for (int y = std::max(static_cast<int>(rect.y), 0); y < bottom; ++y) {
      for (int x = std::max(static_cast<int>(rect.x), 0); x < right; ++x) {
        std::size_t index = 4 * (static_cast<std::size_t>(y) * static_cast<std::size_t>(withText.Width()) +
                                 static_cast<std::size_t>(x));
        const std::uint8_t* textPixel = &withText.Pixels()[index];
        const std::uint8_t* groundPixel = &withoutText.Pixels()[index];
        if (!std::equal(textPixel, textPixel + 3, groundPixel) && IsUncovered(textPixel, groundPixel, letters.colour)) {
          auto [darker, lighter] = std::minmax({Luminance(textPixel), Luminance(groundPixel)});
          contrasts.push_back((lighter + 0.05f) / (darker + 0.05f));
        }
      }
    }
  }
  constexpr std::size_t MinPixelCount = 12;  // fewer are just the edges of something else
  if (contrasts.size() < MinPixelCount) {
    return std::nullopt;
  }
  auto median = contrasts.begin() + static_cast<std::ptrdiff_t>(contrasts.size() / 2);
  std::ranges::nth_element(contrasts, median);
  return *median;
}

}  // namespace

bool ReportLowContrastTexts(scene::Stage& stage, Renderer& renderer, const device::Screen& screen, float scale) {
  stage.Root().ForEachDescendant<scene::Particles>([](const scene::Particles& confetti) {
    confetti.GetNode().SetOpacity(0);  // confetti covers a word only by chance, and only for a moment
  });
  std::vector<Letters> texts;
  auto draw = [&](bool showsTexts) {
    TextTrackingCanvas canvas(renderer, showsTexts, scale);
    renderer.Begin(screen.Width(), screen.Height(), scale, {});
    stage.Draw(canvas);
    renderer.End();
    texts = canvas.Texts();
    return TakeScreenshot(screen);
  };
  Picture withText = draw(true);
  Picture withoutText = draw(false);
  std::map<const draw::Text*, float> lowContrasts;
  for (const Letters& letters : texts) {
    constexpr float LargeTextSize = 40;
    std::optional<float> contrast = MeasureContrast(letters, withText, withoutText);
    if (contrast && *contrast < (letters.fontSize >= LargeTextSize ? 3 : 4.5f)) {
      lowContrasts[letters.text] = *contrast;
    }
  }
  bool hasGoodContrast = true;
  stage.Root().ForEachDescendant<scene::Text>([&](const scene::Text& text) {
    auto found = std::ranges::find_if(lowContrasts, [&text](const auto& entry) { return text.Owns(*entry.first); });
    auto* control = text.GetNode().FindAncestor<ui::Control>();
    if (found != lowContrasts.end() && (!control || control->IsInteractable())) {
      std::printf("  %.1f  %s\n", found->second, text.GetText().c_str());
      hasGoodContrast = false;
    }
  });
  return hasGoodContrast;
}

}  // namespace client
