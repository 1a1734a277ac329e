#pragma once

#include <array>

#include "engine/core/scope.h"
#include "engine/draw/canvas.h"
#include "placement.h"

namespace scene {

using draw::Colour;
using draw::Point;
using draw::Rect;

class Body;
class Component;
class Copy;
class Layout;
class Space;
class Stage;

/// A rectangle in the tree of all that is shown. What it shows and does is up to its components.
class Node final : public core::Object {
 public:
  Node(Stage& stage, Copy* copy, const NodeState& state);

  Stage& GetStage() const { return _stage; }

  /// As its template calls it, by its id or else its class, until somebody gives it another name.
  const std::string& Name() const { return _state.name; }
  void SetName(std::string name) { _state.name = std::move(name); }

  /// The root of all that was made of the same template.
  Node& Whole() const;

  /// Ends all that was made with this root. Its memory lasts at least until the end of the frame.
  void Destroy();
  void DestroyChildren();
  bool HasEnded() const;

  // The tree. Later children are drawn over earlier ones.
  enum class Keep { Pose, Place };  // in the parent or on the screen

  Node* Parent() const { return _parent; }
  const std::vector<Node*>& Children() const { return _children; }
  void SetParent(Node& parent, Keep keep = Keep::Pose);
  std::size_t Index() const;
  void SetIndex(std::size_t index);

  // An inactive node is not there for the eye, the finger, the layout and the frame, and neither is what it holds.
  bool IsActive() const { return _state.isActive; }
  bool IsShown() const { return _isShown; }  // active, as are all above it
  void SetActive(bool isActive);
  bool IsTouched() const { return _state.isTouched; }
  void SetTouched(bool isTouched) { _state.isTouched = isTouched; }  // false lets fingers through

  // Scale and turn go around the pivot. Turns are clockwise, in degrees.
  float Get(Property property) const { return _state.pose[static_cast<std::size_t>(property)]; }
  void Set(Property property, float value);
  Point Position() const { return {Get(Property::X), Get(Property::Y)}; }
  void SetPosition(Point position);
  void SetScale(float scale);
  void SetTurn(float degrees) { Set(Property::Turn, degrees); }
  void SetOpacity(float opacity) { Set(Property::Opacity, opacity); }

  Point Size() const { return {_size[Width], _size[Height]}; }
  float Size(Axis axis) const { return _size[axis]; }
  Rect Area() const { return {0, 0, _size[Width], _size[Height]}; }
  draw::Transform ToParent() const;  // of a body: to the space in which it lies
  draw::Transform ToStage() const;

  // Components by type, which may be a base or an interface. None if there is none.
  template <class T>
  T* Find() const;
  template <class T>
  T* FindAbove() const;  // here or in the nearest node above
  template <class T>
  T* FindBelow() const;  // here or in the first node below
  template <class T>
  void ForEachBelow(const std::function<void(T&)>& visit) const;

  /// The first node of this name, here or below.
  Node* FindBelow(std::string_view name);

  // What has been marked is laid out once a frame, or at once with Stage::LayOut.
  const Placement& GetPlacement() const { return _state.placement; }
  void SetPlacement(const Placement& placement);
  void SetSize(Axis axis, float size);  // Span::Fit makes it as large as its content
  void MarkLayout();                    // when its content has another size
  void MarkPicture();                   // when it only looks different

  // For layouts. Widths are always done first, as heights depend on them.
  float Fit(Axis axis);                            // how large it would like to be
  void Put(Axis axis, float start, float size);    // into its parent
  void Place(Axis axis, float start, float room);  // the same by its anchors, in a part of its parent
  void LayOut();                                   // at once, as wide as it is and as high as it likes

  /// Lifts it over all else on the stage, for the eye and for the finger. Its layout stays the same.
  void SetInFront(bool isInFront);

  /// Cuts off what is inside and lies beyond the edge, which has this radius.
  void SetClip(float radius);

  void Draw(draw::Canvas& canvas) const;

 private:
  friend class Body;
  friend class Component;
  friend class Copy;
  friend class Layout;
  friend class OffStage;
  friend class Pointers;
  friend class Space;
  friend class Stage;

  void Renew(const NodeState& before, const NodeState& now);
  void Leave();
  void RemoveFromParent();
  void DrawParts(draw::Canvas& canvas) const;
  void DrawChildren(draw::Canvas& canvas) const;
  void SyncShown();
  bool HasLayout() const;
  float FitContent(Axis axis);
  void ArrangeMarked(Axis axis);

  Stage& _stage;
  Copy* _copy;
  Node* _parent = nullptr;
  std::vector<Node*> _children;
  Component* _components = nullptr;
  Layout* _layout = nullptr;
  Body* _body = nullptr;
  Space* _space = nullptr;
  NodeState _state;
  std::array<float, 2> _start{};
  std::array<float, 2> _size{};
  std::array<std::optional<float>, 2> _fit;
  bool _isShown = false;
  bool _isElsewhere = false;  // somebody else draws it than its parent
  std::array<bool, 2> _needsLayout{true, true};
};

}  // namespace scene
