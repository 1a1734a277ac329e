#pragma once

#include "engine/draw/picture.h"
#include "engine/draw/text.h"
#include "template.h"

namespace scene {

/// A rounded box: a background, a border, a bar that fills.
class Box : public Component {
 public:
  Box() { Box::OnRead(); }

  void SetFill(const draw::Fill& fill);
  void SetBorder(const draw::Border& border);
  void SetAmount(float amount);

  void Draw(draw::Canvas& canvas) override { canvas.DrawBox(GetNode().Area(), _style); }

 protected:
  void OnRead() override;

 private:
  draw::Box _style;
};

/// A picture, as a value: a template names it as rich text would.
using Sprite = std::shared_ptr<const draw::Picture>;
void Parse(Words& words, Sprite& value);

/// Shows a picture as large as fits into its node. One that `covers` fills the node and reaches beyond it.
class Picture : public Component {
 public:
  Picture() { Picture::OnRead(); }

  const Sprite& GetPicture() const { return _picture; }
  void SetPicture(Sprite picture);

  /// Where in the node the picture is to be seen. Empty if there is none.
  Rect PictureArea() const;

  /// For what somebody else paints, like a page of the web: four bytes a pixel, as in a draw::Picture. May be called in
  /// each frame, as pixels that stay the same cost nearly nothing.
  void SetPixels(int width, int height, std::span<const std::uint8_t> pixels);

  void SetTint(const draw::Fill& tint);  // multiplies its colours

  float Fit(Axis axis) override;
  void Draw(draw::Canvas& canvas) override;

 protected:
  void OnRead() override;

 private:
  draw::PictureStyle _style;
  bool _covers = false;
  Sprite _picture;
  std::shared_ptr<draw::Picture> _film;  // whose pixels are set
};

/// Is not shown in its place, but where somebody shows a picture of it. That has a pixel for each unit of its size.
///
///   <OffStage id="wheel" width="1024" height="1024">...</OffStage>
///
///   _image->SetPicture(_wheel->GetPicture());
class OffStage : public Component {
 public:
  OffStage() { GetNode()._isElsewhere = true; }

  Sprite GetPicture() const;
};

/// Text in the middle of its node. It wraps where the node ends.
class Text : public Component {
 public:
  Text() { Text::OnRead(); }

  const std::string& GetText() const { return _content; }
  void SetText(std::string_view content);
  void SetColour(Colour colour);
  void SetTint(const draw::Fill& tint);  // a gradient over the whole text, which multiplies its colours

  /// Whether its end is left out, for want of room.
  bool IsCut() const { return _text.IsCut(); }

  /// How much of a room it takes: less, if its end is left out.
  float WidthIn(float room);

  /// Whether it is what draws this one.
  bool Shows(const draw::Text& text) const { return &text == &_text; }

  /// The name of the link at a place on the stage. Empty if there is none.
  std::string_view LinkAt(Point place) const;

  float Fit(Axis axis) override;
  void Draw(draw::Canvas& canvas) override;

 protected:
  void OnRead() override;
  void ReadTags() { _style.isRich = true; }  // whatever the template says

 private:
  void LayOut(Point room);
  float Top() const { return (GetNode().Size(Height) - _text.Size().y) / 2; }

  core::Inject<draw::Fonts> _fonts;
  std::string _content;
  draw::TextStyle _style;
  draw::TextEffect _effect;
  draw::Text _text;
  std::optional<Point> _room;  // for which `_text` is laid out
};

/// Marks where a template is broken.
class Fault : public Component {
 public:
  float Fit(Axis) override { return 80; }
  void Draw(draw::Canvas& canvas) override;

 private:
  core::Inject<draw::Fonts> _fonts;
  draw::Text _text{*_fonts, Source::Current().part.element->faults.front(), {.size = 22}, {400, 200}};
};

}  // namespace scene
