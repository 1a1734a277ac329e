#pragma once

#include "engine/draw/picture.h"
#include "engine/draw/text.h"
#include "template.h"

namespace scene {

/// A box with rounded corners, such as a background, a border or a progress bar.
class Box : public Component {
 public:
  Box() { Box::ReadSettings(); }

  void SetFill(const draw::Fill& fill);
  void SetBorder(const draw::Border& border);
  void SetFillAmount(float fillAmount);

  void Draw(draw::Canvas& canvas) override { canvas.DrawBox(GetNode().Area(), _style); }

 protected:
  void ReadSettings() override;

 private:
  draw::Box _style;
};

/// The content of a Picture. Attributes use the same names for it as the <sprite> tags in texts.
using Sprite = std::shared_ptr<const draw::Picture>;
void Parse(Words& words, Sprite& value);

/// Shows a picture, scaled to fit its node. If `covers` is true, the picture fills the node and may extend beyond it.
class Picture : public Component {
 public:
  Picture() { Picture::ReadSettings(); }

  const Sprite& GetPicture() const { return _picture; }
  void SetPicture(Sprite picture);

  /// Returns the area of the node that the picture takes up, or an empty one if there is no picture.
  Rect PictureArea() const;

  /// Shows these pixels, for example a frame of an animation. They must have the format of draw::Picture. Can be called
  /// in every frame, because it costs almost nothing if the pixels stay the same.
  void SetPixels(int width, int height, std::span<const std::uint8_t> pixels);

  void SetTint(const draw::Fill& tint);  // multiplies its colours

  float PreferredSize(Axis axis) override;
  void Draw(draw::Canvas& canvas) override;

 protected:
  void ReadSettings() override;

 private:
  draw::PictureStyle _style;
  bool _coversNode = false;
  Sprite _picture;
  std::shared_ptr<draw::Picture> _pixelPicture;  // created by SetPixels
};

/// Draws its node into a picture instead of onto the screen. The picture can then be shown elsewhere. It has one pixel
/// per layout unit.
///
///   <OffscreenLayer id="wheel" width="1024" height="1024">...</OffscreenLayer>
///
///   _image->SetPicture(_wheel->MakeLivePicture());
class OffscreenLayer : public Component {
 public:
  OffscreenLayer() { GetNode()._isDrawnSeparately = true; }

  /// Returns a picture that always shows the current state of the node.
  Sprite MakeLivePicture() const;
};

/// Text that is centred vertically and wraps at the width of its node.
class Text : public Component {
 public:
  Text() { Text::ReadSettings(); }

  const std::string& GetText() const { return _content; }
  void SetText(std::string_view content);
  void SetColour(Colour colour);
  void SetTint(const draw::Fill& tint);  // multiplies the colours; a gradient spans the whole text

  /// True if the text was truncated because it does not fit.
  bool IsTruncated() const { return _text.IsTruncated(); }

  /// Returns the width that the text needs, up to `maxWidth`.
  float MeasureWidth(float maxWidth);

  /// Returns true if `text` is drawn by this component.
  bool Owns(const draw::Text& text) const { return &text == &_text; }

  /// Returns the name of the link at this point on the stage, or an empty string.
  std::string_view LinkAt(Point stagePoint) const;

  float PreferredSize(Axis axis) override;
  void Draw(draw::Canvas& canvas) override;

 protected:
  void ReadSettings() override;
  void EnableRichText() { _style.isRich = true; }  // overrides the template

 private:
  void LayOut(Point availableSize);
  bool IsLaidOutFor(Point availableSize) const;
  void InvalidateTextLayout() { _layoutSizeLimit.reset(); }
  float Top() const { return (GetNode().Size(Height) - _text.Size().y) / 2; }

  core::Inject<draw::Fonts> _fonts;
  std::string _content;
  draw::TextStyle _style;
  draw::TextEffect _effect;
  draw::Text _text;
  std::optional<Point> _layoutSizeLimit;  // the available size for which `_text` is laid out; empty if outdated
};

/// Highlights an element that has errors, and shows the first of them.
class ErrorMarker : public Component {
 public:
  float PreferredSize(Axis) override { return 80; }  // so that it is visible even in an empty element
  void Draw(draw::Canvas& canvas) override;

 private:
  core::Inject<draw::Fonts> _fonts;
  draw::Text _text{*_fonts, BuildContext::Current().component.element->errors.front(), {.size = 22}, {400, 200}};
};

}  // namespace scene
