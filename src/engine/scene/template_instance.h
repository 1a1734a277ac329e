#pragma once

#include "template.h"

namespace scene {

/// The nodes and components that were created from a template. They are destroyed together.
class TemplateInstance final : public core::View {
 public:
  TemplateInstance(Stage& stage, std::shared_ptr<const Template> source);

  Node& Root() { return *_nodes.front(); }
  Node& GetNode(std::size_t index) { return *_nodes[index]; }
  std::size_t NodeCount() const { return _nodes.size(); }

  Node& AddNode(Node* parent, const NodeState& state);

  /// Returns null if the component could not be created.
  Component* AddComponent(const Template::ComponentEntry& entry);

  /// Calls OnCreate on all components, then adds the root to the tree.
  void AttachTo(Node& parent);

  /// Updates all open instances after their files have changed; see live_reload.h.
  static void ReloadAll(Stage& stage, Templates& templates);

  /// True once the destruction has begun. It is already true during the last calls of OnDisable and OnDestroy, which
  /// can still use all nodes and components.
  bool IsDestroyed() const { return _isDestroyed; }

 private:
  void RemoveReferencesToFailedComponent(Node& node);
  void AddErrorMarkers();
  void TearDown();
  void RemoveForeignChildren();
  static std::vector<core::WeakRef<TemplateInstance>> FindAll(Stage& stage);
  void Reload(std::shared_ptr<const Template> source, bool logsUnappliedChanges);
  void ReloadNodes(const Template& oldTemplate);
  void SortChildren();
  void ReloadComponents(const Template& oldTemplate, bool logsUnappliedChanges);
  void DisableAndAppendRemoved(std::vector<Component*>& components);

  Stage& _stage;
  std::shared_ptr<const Template> _source;
  std::vector<std::shared_ptr<const Template>> _previousTemplates;  // from before live reloads
  std::vector<std::unique_ptr<Node>> _nodes;
  std::vector<std::unique_ptr<Component>> _components;
  bool _isDestroyed = false;
};

}  // namespace scene
