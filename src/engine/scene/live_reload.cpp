#include "live_reload.h"

#include <set>

#include "layout.h"
#include "stage.h"
#include "template_instance.h"

namespace scene {

namespace {

constexpr std::size_t None = -1;

/// For each node of the new template, returns the index of the old node with the same name and parent, or None.
std::vector<std::size_t> MatchNodes(const Template& newTemplate, const Template& oldTemplate) {
  std::vector<std::size_t> matches(newTemplate.nodes.size(), None);
  std::vector<bool> isTaken(oldTemplate.nodes.size());
  auto findMatch = [&](const Template::NodeEntry& entry) {
    for (std::size_t i = 1; i < oldTemplate.nodes.size(); ++i) {
      const Template::NodeEntry& old = oldTemplate.nodes[i];
      if (!isTaken[i] && old.parent == matches[entry.parent] && old.state.name == entry.state.name) {
        return i;
      }
    }
    return None;
  };
  matches[0] = 0;  // the roots always match
  for (std::size_t i = 1; i < matches.size(); ++i) {
    matches[i] = findMatch(newTemplate.nodes[i]);
    if (matches[i] != None) {
      isTaken[matches[i]] = true;
    }
  }
  return matches;
}

/// Returns the text of an attribute, with the names of theme values replaced by the values.
std::string Resolve(const Element& element, std::string_view attribute, const Theme& theme) {
  const std::string* text = element.ReadAttribute(attribute);
  return text ? Words(*text, theme).TakeAll() : std::string();
}

bool IsSame(const Element& a, const Theme& themeA, const Element& b, const Theme& themeB) {
  auto hasSameValue = [&](const Element::Attribute& attribute) {
    return Resolve(a, attribute.name, themeA) == Resolve(b, attribute.name, themeB);
  };
  auto isSameChild = [&](const Element& childA, const Element& childB) {
    return IsSame(childA, themeA, childB, themeB);
  };
  return a.name == b.name && std::ranges::all_of(a.attributes, hasSameValue) &&
         std::ranges::all_of(b.attributes, hasSameValue) && std::ranges::equal(a.children, b.children, isSameChild);
}

/// Logs changed attributes that the open view has not applied.
void LogUnappliedChanges(const Element& element, const Element& oldElement) {
  for (const Element::Attribute& attribute : element.attributes) {
    auto isSame = [&](const auto& old) { return old.name == attribute.name && old.value == attribute.value; };
    if (!attribute.isRead && std::ranges::none_of(oldElement.attributes, isSame)) {
      core::LogWarning("{0}: <{1}>: {2} takes effect when the view is reopened, unless the attribute is unknown",
                       element.file->name, element.name, attribute.name);
    }
  }
}

bool HaveChanged(const Templates::Files& files) {
  std::error_code ignored;
  auto hasChanged = [&](const auto& file) {
    return std::filesystem::last_write_time(file.first, ignored) != file.second;
  };
  return std::ranges::any_of(files, hasChanged);
}

class ScopedAction final : public core::View {
 public:
  explicit ScopedAction(const std::function<void()>& action) { action(); }
};

/// Runs `action` in a new child scope, where new components can create objects that live as long as `parent`.
void RunInNewScope(core::Scope& parent, const std::function<void()>& action) { parent.Make<ScopedAction>(action); }

}  // namespace

bool BuildContext::HasChanged(std::string_view attribute) const {
  if (!previousElement) {  // the component is being created, so it must read everything
    return true;
  }
  if (attribute.empty()) {
    return !IsSame(*previousElement, *previousTheme, *component.element, theme);
  }
  return Resolve(*previousElement, attribute, *previousTheme) != Resolve(*component.element, attribute, theme);
}

/// Applies only what has changed in the template, so that values that the code has set since then are kept.
void Node::ApplyChanges(const NodeState& oldState, const NodeState& newState) {
  if (oldState.placement != newState.placement) {
    SetPlacement(newState.placement);
  }
  for (std::size_t i = 0; i < newState.properties.size(); ++i) {
    if (oldState.properties[i] != newState.properties[i]) {
      Set(static_cast<Property>(i), newState.properties[i]);
    }
  }
  if (oldState.clipRadius != newState.clipRadius) {
    _state.clipRadius = newState.clipRadius;
  }
  if (oldState.isGroup != newState.isGroup) {
    _state.isGroup = newState.isGroup;
  }
  if (oldState.isMask != newState.isMask) {
    _state.isMask = newState.isMask;
  }
  if (oldState.isTouchable != newState.isTouchable) {
    SetTouchable(newState.isTouchable);
  }
  if (oldState.isActive != newState.isActive) {
    SetActive(newState.isActive);
  }
}

void TemplateInstance::Reload(std::shared_ptr<const Template> source, bool logsUnappliedChanges) {
  std::shared_ptr<const Template> oldTemplate = _source;
  _source = std::move(source);
  _previousTemplates.push_back(oldTemplate);  // if an exception interrupts the reload, components still refer to it
  std::size_t oldCount = _components.size();
  RunInNewScope(*GetScope(), [&] {
    ReloadNodes(*oldTemplate);
    ReloadComponents(*oldTemplate, logsUnappliedChanges);
    AddErrorMarkers();
  });
  for (std::size_t i = oldCount; i < _components.size(); ++i) {
    _components[i]->TryOrLog(&Component::OnCreate);
  }
  for (const auto& node : _nodes) {
    node->UpdateVisibility();
    node->RequestLayout();
    node->RequestRedraw();
  }
  for (const auto& component : _components) {
    component->UpdateRunningState();
  }
}

/// Reuses the nodes that match, and adds new ones. Hides those that the template no longer contains, because components
/// may still refer to them.
void TemplateInstance::ReloadNodes(const Template& oldTemplate) {
  std::vector<std::unique_ptr<Node>> oldNodes = std::exchange(_nodes, {});
  std::vector<std::size_t> matches = MatchNodes(*_source, oldTemplate);
  for (std::size_t i = 0; i < matches.size(); ++i) {
    const Template::NodeEntry& entry = _source->nodes[i];
    if (matches[i] == None) {
      AddNode(_nodes[entry.parent].get(), entry.state);
    } else {
      _nodes.push_back(std::move(oldNodes[matches[i]]));
    }
  }
  for (std::size_t i = 0; i < matches.size(); ++i) {  // only now, because this calls hooks, which may use all nodes
    if (matches[i] != None) {
      _nodes[i]->ApplyChanges(oldTemplate.nodes[matches[i]].state, _source->nodes[i].state);
    }
  }
  SortChildren();
  for (std::unique_ptr<Node>& node : oldNodes) {
    bool isRemoved = node != nullptr;
    if (isRemoved) {
      node->DetachAndHide();
      _nodes.push_back(std::move(node));
    }
  }
}

/// Puts the children of each node in the order of the template. Ignores nodes that have been moved to another parent.
void TemplateInstance::SortChildren() {
  std::vector<std::size_t> childCounts(_source->nodes.size());
  for (std::size_t i = 1; i < childCounts.size(); ++i) {
    std::size_t parent = _source->nodes[i].parent;
    bool isUnderOriginalParent = _nodes[i]->_parent == _nodes[parent].get();
    if (isUnderOriginalParent) {
      _nodes[i]->SetIndex(childCounts[parent]);
      ++childCounts[parent];
    }
  }
}

void TemplateInstance::ReloadComponents(const Template& oldTemplate, bool logsUnappliedChanges) {
  std::vector<std::pair<const Element*, const Element*>> reloadedElements;  // new and old
  std::vector<Component*> components;                                       // in drawing order
  for (const Template::ComponentEntry& entry : _source->components) {
    auto isMatch = [&](const auto& old) {
      bool isTaken = std::ranges::find(components, old.get()) != components.end();
      bool wasRemoved = !old->_element;  // by an earlier reload
      return !isTaken && !wasRemoved && &old->_node == &GetNode(entry.node) && &old->_class == entry.type;
    };
    auto match = std::ranges::find_if(_components, isMatch);
    if (match == _components.end()) {
      if (Component* component = AddComponent(entry)) {
        components.push_back(component);
      }
      continue;
    }
    Component& component = **match;
    components.push_back(&component);
    BuildContext context{*this, entry, *_source->theme, component._element, oldTemplate.theme.get()};
    TryOrReport(*entry.element, [&] { component.ReadSettings(); });  // uses the context
    reloadedElements.emplace_back(entry.element, component._element);
    component._element = entry.element;
  }
  if (logsUnappliedChanges) {  // only now, because several components can read the same element
    for (const auto& [element, old] : reloadedElements) {
      LogUnappliedChanges(*element, *old);
    }
  }
  DisableAndAppendRemoved(components);
  for (const auto& node : _nodes) {
    node->_firstComponent = nullptr;
  }
  for (Component* component : components) {
    component->AddToNode();
  }
}

/// Appends all components that are not in the template to `components`, and disables them. Placeholders for missing
/// elements stay enabled, because other components use them.
void TemplateInstance::DisableAndAppendRemoved(std::vector<Component*>& components) {
  for (const auto& component : _components) {
    bool isInTemplate = std::ranges::find(components, component.get()) != components.end();
    if (isInTemplate) {
      continue;
    }
    components.push_back(component.get());
    bool isPlaceholder = component->_element && component->_element->isPlaceholder;
    if (!isPlaceholder) {
      component->_element = nullptr;
      component->SetEnabled(false);
    }
  }
}

/// Returns all template instances on the stage. Each instance comes before those inside it.
std::vector<core::WeakRef<TemplateInstance>> TemplateInstance::FindAll(Stage& stage) {
  std::vector<core::WeakRef<TemplateInstance>> instances;
  std::vector<const Node*> nodes{&stage.Root()};
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    const Node& node = *nodes[i];
    nodes.insert(nodes.end(), node._children.begin(), node._children.end());
    if (node._instance && &node._instance->Root() == &node) {
      instances.push_back(node._instance);
    }
  }
  return instances;
}

void TemplateInstance::ReloadAll(Stage& stage, Templates& templates) {
  std::set<const Template*> loggedTemplates;
  for (const core::WeakRef<TemplateInstance>& instance : FindAll(stage)) {
    if (!instance) {
      continue;
    }
    std::shared_ptr<const Template> source =
        templates.Get(instance->_source->name, instance->_source->requiredRootClass);
    if (source->isComplete) {  // otherwise a file is probably still being written
      bool isFirstInstance = loggedTemplates.insert(source.get()).second;
      instance->Reload(std::move(source), isFirstInstance);
    }
  }
}

core::Task<> LiveReload::Watch() {
  std::shared_ptr<const Templates::Files> files;  // a copy for the worker thread, made only when necessary
  while (true) {
    co_await core::Delay(0.25);
    bool haveMoreBeenLoaded = files && files->size() != _templates->LoadedFiles().size();
    if (!files || haveMoreBeenLoaded) {
      files = std::make_shared<Templates::Files>(_templates->LoadedFiles());
    }
    bool haveChanged = co_await core::RunOnWorker([files] { return HaveChanged(*files); });
    if (haveChanged) {
      files.reset();
      _templates->ClearCache();
      TemplateInstance::ReloadAll(*_stage, *_templates);
    }
  }
}

}  // namespace scene
