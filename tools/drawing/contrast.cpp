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
  std::vector<Rect> places{};  // in pixels
  float size = 0;              // in units
  Colour colour{};             // of the first
};

/// Draws on another canvas, but texts without their shadows, or not at all. Keeps where their letters are, but for
/// those that bring a ground of their own, and those that are dimmed on purpose, as they can't be used now.
class TextsApart final : public Canvas {
 public:
  TextsApart(Canvas& canvas, bool showsTexts, float scale)
      : _canvas(canvas), _showsTexts(showsTexts), _scale(scale), _transforms{Transform::Scale(scale)} {}

  const std::vector<Letters>& Texts() const { return _texts; }

  void DrawBox(const Rect& place, const Box& box) override {
    _canvas.DrawBox(place, box);
    constexpr float Veil = 0.3f;
    if (box.fill.At(0.5f, 0.5f).a * _opacities.back() > Veil) {
      Cover(place);
    }
  }
  void DrawPicture(const Picture& picture, const Rect& place, const PictureStyle& style) override {
    _canvas.DrawPicture(picture, place, style);
  }
  void DrawText(const Text& text, Point place, const TextEffect& effect) override {
    if (_showsTexts) {
      _canvas.DrawText(text, place, {.tint = effect.tint, .outline = effect.outline});
    }
    constexpr float Dimmed = 0.7f;
    if (effect.outline.width > 0) {
      Cover({place.x + text.Place().x, place.y + text.Place().y, text.Place().width, text.Place().height});
    }
    if (effect.outline.width > 0 || _opacities.back() < Dimmed) {
      return;
    }
    const Transform& toPixels = _transforms.back();
    Letters letters{.text = &text};
    for (const Text::Glyph& glyph : text.Glyphs()) {
      if (!glyph.isEmoji) {
        Point from = toPixels(place + glyph.origin + Point{0, -0.55f * glyph.size});
        Point to = toPixels(place + glyph.origin + Point{0.5f * glyph.size, 0});
        letters.places.push_back({from.x, from.y, to.x - from.x, to.y - from.y});
        if (letters.places.size() == 1) {
          Colour tint = effect.tint.At(0.5f, 0.5f);
          const Colour& own = glyph.colour;
          letters.colour = {own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a * tint.a * _opacities.back()};
        }
        letters.size = std::max(letters.size, glyph.size * std::hypot(toPixels.xx, toPixels.xy) / _scale);
      }
    }
    _texts.push_back(std::move(letters));
  }
  void PushTransform(const Transform& transform) override {
    Keep();
    _transforms.back() = _transforms.back() * transform;
    _canvas.PushTransform(transform);
  }
  void PushClip(const Rect& place, float radius) override {
    Keep();
    _canvas.PushClip(place, radius);
  }
  void PushOpacity(float opacity) override {
    Keep();
    _opacities.back() *= opacity;
    _canvas.PushOpacity(opacity);
  }
  void PushGroup(float opacity) override {
    Keep();
    _opacities.back() *= opacity;
    _canvas.PushGroup(opacity);
  }
  void PushMask() override {
    Keep();
    _canvas.PushMask();
  }
  void Pop() override {
    _transforms.pop_back();
    _opacities.pop_back();
    _canvas.Pop();
  }

 private:
  void Keep() {
    _transforms.push_back(Transform(_transforms.back()));
    _opacities.push_back(float(_opacities.back()));
  }

  /// Letters behind this are not to be read now.
  void Cover(const Rect& place) {
    Point from = _transforms.back()(Point{place.x, place.y});
    Point to = _transforms.back()(Point{place.Right(), place.Bottom()});
    for (Letters& letters : _texts) {
      std::erase_if(letters.places, [from, to](const Rect& letter) {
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

/// Whether a pixel is what a letter of this colour looks like on its ground, and nothing lies over it.
bool IsBare(const std::uint8_t* text, const std::uint8_t* ground, const Colour& colour) {
  constexpr float Tolerance = 16;
  auto isNear = [&colour](float seen, float behind, float own) {
    return std::abs(std::lerp(behind, 255 * own, colour.a) - seen) < Tolerance;
  };
  return isNear(text[0], ground[0], colour.r) && isNear(text[1], ground[1], colour.g) &&
         isNear(text[2], ground[2], colour.b);
}

/// That of the middle of the strokes to what lies behind them. None if the text is not to be seen, or is dimmed by what
/// lies over it.
std::optional<float> Contrast(const Letters& letters, const Picture& with, const Picture& without) {
  std::vector<float> contrasts;
  for (const Rect& place : letters.places) {
    int right = std::min(static_cast<int>(place.Right()), with.Width());
    int bottom = std::min(static_cast<int>(place.y + place.height), with.Height());
    for (int y = std::max(static_cast<int>(place.y), 0); y < bottom; ++y) {
      for (int x = std::max(static_cast<int>(place.x), 0); x < right; ++x) {
        std::size_t index =
            4 * (static_cast<std::size_t>(y) * static_cast<std::size_t>(with.Width()) + static_cast<std::size_t>(x));
        const std::uint8_t* text = &with.Pixels()[index];
        const std::uint8_t* ground = &without.Pixels()[index];
        if (!std::equal(text, text + 3, ground) && IsBare(text, ground, letters.colour)) {
          auto [less, more] = std::minmax({Luminance(text), Luminance(ground)});
          contrasts.push_back((more + 0.05f) / (less + 0.05f));
        }
      }
    }
  }
  constexpr std::size_t Enough = 12;  // fewer are the edges of something else
  if (contrasts.size() < Enough) {
    return std::nullopt;
  }
  auto middle = contrasts.begin() + static_cast<std::ptrdiff_t>(contrasts.size() / 2);
  std::ranges::nth_element(contrasts, middle);
  return *middle;
}

}  // namespace

bool TellFaintTexts(scene::Stage& stage, Renderer& renderer, const device::Screen& screen, float scale) {
  stage.Root().ForEachBelow<scene::Particles>([](const scene::Particles& confetti) {
    confetti.GetNode().SetOpacity(0);  // as it covers a word only by chance, and for a moment
  });
  std::vector<Letters> texts;
  auto draw = [&](bool showsTexts) {
    TextsApart canvas(renderer, showsTexts, scale);
    renderer.Begin(screen.Width(), screen.Height(), scale, {});
    stage.Draw(canvas);
    renderer.End();
    texts = canvas.Texts();
    return Read(screen);
  };
  Picture with = draw(true);
  Picture without = draw(false);
  std::map<const draw::Text*, float> faint;
  for (const Letters& letters : texts) {
    constexpr float Large = 40;
    std::optional<float> contrast = Contrast(letters, with, without);
    if (contrast && *contrast < (letters.size >= Large ? 3 : 4.5f)) {
      faint[letters.text] = *contrast;
    }
  }
  bool isAllWell = true;
  stage.Root().ForEachBelow<scene::Text>([&](const scene::Text& text) {
    auto found = std::ranges::find_if(faint, [&text](const auto& one) { return text.Shows(*one.first); });
    auto* control = text.GetNode().FindAbove<ui::Control>();
    if (found != faint.end() && (!control || control->IsInteractable())) {
      std::printf("  %.1f  %s\n", found->second, text.GetText().c_str());
      isAllWell = false;
    }
  });
  return isAllWell;
}

}  // namespace client
