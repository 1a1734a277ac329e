#pragma once

#include "engine/draw/picture.h"
#include "engine/draw/text.h"
#include "template.h"

namespace scene {

/// A rounded box: a background, a border, a bar that fills.
class Box : public Component {
 public:
  void SetFill(const draw::Fill& fill);
  void SetBorder(const draw::Border& border);
  void SetAmount(float amount);

  void Draw(draw::Canvas& canvas) override { canvas.DrawBox(GetNode().Area(), _style); }

 private:
  draw::Box _style{.fill = Setting<draw::Fill>("fill"),
                   .radius = Setting<float>("radius"),
                   .border = Setting<draw::Border>("border"),
                   .shadow = Setting<draw::Shadow>("shadow"),
                   .amount = Setting<draw::Amount>("amount")};
};

/// A picture, as a value: a template names it as rich text would.
using Sprite = std::shared_ptr<const draw::Picture>;
void Parse(Words& words, Sprite& value);

/// Shows a picture as large as fits into its node.
class Picture : public Component {
 public:
  void SetPicture(Sprite picture);
  void SetTint(const draw::Fill& tint);  // multiplies its colours
  void SetAmount(float amount);

  float Fit(Axis axis) override;
  void Draw(draw::Canvas& canvas) override;

 private:
  draw::PictureStyle _style{.tint = Setting<draw::Fill>("tint", draw::White),
                            .radius = Setting<float>("radius"),
                            .amount = Setting<draw::Amount>("amount"),
                            .slice = Setting<float>("slice")};
  Sprite _picture = Setting<Sprite>("picture");
};

/// Text in the middle of its node. It wraps where the node ends.
class Text : public Component {
 public:
  const std::string& GetText() const { return _content; }
  void SetText(std::string_view content);
  void SetColour(Colour colour);
  void SetTint(const draw::Fill& tint);  // a gradient over the whole text, which multiplies its colours
  void SetAlign(draw::Align align);

  /// The name of the link at a place on the stage. Empty if there is none.
  std::string_view LinkAt(Point place) const;

  float Fit(Axis axis) override;
  void Draw(draw::Canvas& canvas) override;

 private:
  void LayOut(Point room);
  float Top() const { return (GetNode().Size(Height) - _text.Size().y) / 2; }

  core::Inject<draw::Fonts> _fonts;
  std::string _content = Setting<std::string>("text");
  draw::TextStyle _style{.size = Setting<float>("size", 38),
                         .weight = Setting<int>("fontWeight", 600),
                         .colour = Setting<Colour>("colour", draw::White),
                         .align = Setting<draw::Align>("align", draw::Align::Centre),
                         .lineHeight = Setting<float>("lineHeight"),
                         .leastScale = Setting<float>("leastScale", 0.8f),
                         .wraps = Setting<bool>("wraps", true),
                         .isRich = Setting<bool>("rich")};
  draw::TextEffect _effect{.tint = Setting<draw::Fill>("tint", draw::White),
                           .shadow = Setting<draw::Shadow>("textShadow")};
  draw::Text _text;
  std::optional<Point> _room;  // for which `_text` is laid out
};

}  // namespace scene
