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
class TemplateInstance;
class Layout;
class Space;
class Stage;

/// A rectangle on the stage. All nodes form a tree. The components of a node determine its look and behaviour.
class Node final : public core::Object {
 public:
  Node(Stage& stage, TemplateInstance* instance, const NodeState& state);

  Stage& GetStage() const { return _stage; }

  /// By default, the id of the node in its template, or the name of its template or class if it has no id.
  const std::string& Name() const { return _state.name; }
  void SetName(std::string name) { _state.name = std::move(name); }

  /// The root of the template instance that this node belongs to.
  Node& TemplateRoot() const;

  /// Destroys the template instance that has this node as its root. Throws std::logic_error if the node is not a root.
  /// The memory of the destroyed nodes stays valid at least until the end of the frame.
  void Destroy();
  void DestroyChildren();
  bool IsDestroyed() const;

  /// What SetParent preserves: the pose relative to the parent, or the pose on the screen.
  enum class Keep { LocalPose, StagePose };

  // The tree. Later children are drawn over earlier ones.
  Node* Parent() const { return _parent; }
  const std::vector<Node*>& Children() const { return _children; }
  bool IsPartOf(const Node& ancestor) const;  // also true if both are the same
  void SetParent(Node& parent, Keep keep = Keep::LocalPose);
  std::size_t Index() const;
  void SetIndex(std::size_t index);

  // An inactive node and its descendants are not drawn, laid out or updated, and receive no touches.
  bool IsActive() const { return _state.isActive; }
  bool IsShown() const { return _isShown; }  // true if it and all its ancestors are active
  void SetActive(bool isActive);
  bool IsTouchable() const { return _state.isTouchable; }
  void SetTouchable(bool isTouchable) { _state.isTouchable = isTouchable; }  // if false, touches go through it

  // Scale and rotation are relative to the pivot. Angles are in degrees, clockwise.
  float Get(Property property) const { return _state.properties[static_cast<std::size_t>(property)]; }
  void Set(Property property, float value);
  Point Position() const { return {Get(Property::X), Get(Property::Y)}; }
  void SetPosition(Point position);
  void SetScale(float scale);
  void SetRotation(float degrees) { Set(Property::Rotation, degrees); }
  void SetOpacity(float opacity) { Set(Property::Opacity, opacity); }

  Point Size() const { return {_size[Width], _size[Height]}; }
  float Size(Axis axis) const { return _size[axis]; }
  Rect Area() const { return {0, 0, _size[Width], _size[Height]}; }
  draw::Transform ToParent() const;  // for a body: to its Space
  draw::Transform ToStage() const;

  // Find a component by its type, which may be a base class or an interface. Return null if there is none.
  template <class T>
  T* Find() const;
  template <class T>
  T* FindAncestor() const;  // in this node or the nearest ancestor
  template <class T>
  T* FindInTree() const;  // in this node or the first descendant
  template <class T>
  void ForEachInTree(const std::function<void(T&)>& visit) const;

  /// Returns this node or the first descendant with this name, or null.
  Node* FindInTree(std::string_view name);

  // Layout changes take effect at the end of the frame, or immediately if you call Stage::LayOut.
  const Placement& GetPlacement() const { return _state.placement; }
  void SetPlacement(const Placement& placement);
  void SetSize(Axis axis, float size);  // AxisPlacement::FitContent makes it as large as its content
  void RequestLayout();                 // call this when the size of the content changes
  void RequestRedraw();                 // call this when only the appearance changes

  // For layouts. Widths are always computed first, because heights depend on them.
  float PreferredSize(Axis axis);
  void SetBounds(Axis axis, float start, float size);                // relative to the parent
  void PlaceByAnchors(Axis axis, float start, float availableSize);  // within this part of the parent
  void LayOut();  // immediately, with the current width and the preferred height

  /// If true, draws the node on top of everything else on the stage, and offers touches to it first. Its layout stays
  /// the same.
  void SetInFront(bool isInFront);

  /// Clips the children to the area of the node, with rounded corners of this radius.
  void SetClip(float radius);

  void Draw(draw::Canvas& canvas) const;

 private:
  friend class Body;
  friend class Component;
  friend class TemplateInstance;
  friend class Layout;
  friend class OffscreenLayer;
  friend class PointerInput;
  friend class Space;
  friend class Stage;

  void ApplyChanges(const NodeState& oldState, const NodeState& newState);
  void CheckCanMoveInto(const Node& parent) const;
  void MoveInto(Node& parent);
  void SetTransformToParent(const draw::Transform& transform);
  void DetachAndHide();
  void RemoveFromParent();
  void DrawComponents(draw::Canvas& canvas) const;
  void DrawChildren(draw::Canvas& canvas) const;
  bool IsDrawnByParent() const { return !_body && !_isDrawnSeparately; }  // a Space draws its bodies itself
  void UpdateVisibility();
  void UpdateVisibilityOfChildren();
  void UpdateRunningStates();
  bool HasLayout() const;
  float AutomaticSize(Axis axis);
  float PreferredContentSize(Axis axis);
  void ArrangeIfNeeded(Axis axis);

  Stage& _stage;
  TemplateInstance* _instance;  // null only for the root of the stage
  Node* _parent = nullptr;
  std::vector<Node*> _children;
  Component* _firstComponent = nullptr;
  Layout* _layout = nullptr;
  Body* _body = nullptr;  // if this node is an object in a 3D space
  Space* _space = nullptr;
  NodeState _state;
  std::array<float, 2> _start{};
  std::array<float, 2> _size{};
  std::array<std::optional<float>, 2> _preferredSize;
  bool _isShown = false;
  bool _isDrawnSeparately = false;  // by something other than its parent
  std::array<bool, 2> _needsLayout{true, true};
};

}  // namespace scene
