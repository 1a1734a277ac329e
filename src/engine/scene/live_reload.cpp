#include "live_reload.h"

#include <set>

#include "layout.h"
#include "stage.h"
#include "template_instance.h"

namespace scene {

namespace {

constexpr std::size_t None = -1;

/// Returns the index of the matching old node for each new one. They match if they have the same name and parent.
std::vector<std::size_t> MatchNodes(const Template& newTemplate, const Template& oldTemplate) {
  std::vector<std::size_t> matches(newTemplate.nodes.size(), None);
  std::vector<bool> isTaken(oldTemplate.nodes.size());
  matches[0] = 0;
  for (std::size_t i = 1; i < matches.size(); ++i) {
    std::size_t parent = matches[newTemplate.nodes[i].parent];
    for (std::size_t j = 1; j < isTaken.size() && parent != None && matches[i] == None; ++j) {
      const Template::NodeEntry& entry = oldTemplate.nodes[j];
      if (!isTaken[j] && entry.parent == parent && entry.state.name == newTemplate.nodes[i].state.name) {
        matches[i] = j;
        isTaken[j] = true;
      }
    }
  }
  return matches;
}

/// Returns the text of an attribute, in which the names of theme values are replaced by their words.
std::string Resolve(const Element& element, std::string_view attribute, const Theme& theme) {
  std::string resolved;
  if (const std::string* text = element.FindAttribute(attribute)) {
    for (Words words(*text, theme); !words.IsAtEnd();) {
      resolved.append(" ").append(words.Next());
    }
  }
  return resolved;
}

bool IsSame(const Element& a, const Theme& themeA, const Element& b, const Theme& themeB) {
  auto isSame = [&](const Element::Attribute& attribute) {
    return Resolve(a, attribute.name, themeA) == Resolve(b, attribute.name, themeB);
  };
  auto areSame = [&](const Element& one, const Element& other) { return IsSame(one, themeA, other, themeB); };
  return a.name == b.name && std::ranges::all_of(a.attributes, isSame) && std::ranges::all_of(b.attributes, isSame) &&
         std::ranges::equal(a.children, b.children, areSame);
}

/// Logs changed attributes that an open view did not read again.
void LogPendingChanges(const Element& element, const Element& oldElement) {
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

/// Owns what a reload adds to an open view, and is destroyed with the view.
class ReloadScope final : public core::View {
 public:
  explicit ReloadScope(const std::function<void()>& reload) { reload(); }
};

}  // namespace

bool BuildContext::HasChanged(std::string_view attribute) const {
  if (!previousElement) {
    return true;
  }
  return attribute.empty()
             ? !IsSame(*previousElement, *previousTheme, *component.element, theme)
             : Resolve(*previousElement, attribute, *previousTheme) != Resolve(*component.element, attribute, theme);
}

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
  _state.isGroup = oldState.isGroup != newState.isGroup ? newState.isGroup : _state.isGroup;
  _state.isMask = newState.isMask;
  if (oldState.isTouchable != newState.isTouchable) {
    SetTouchable(newState.isTouchable);
  }
  if (oldState.isActive != newState.isActive) {
    SetActive(newState.isActive);
  }
}

void TemplateInstance::Reload(std::shared_ptr<const Template> source, bool logsPendingChanges) {
  std::shared_ptr<const Template> oldTemplate = std::exchange(_source, std::move(source));
  _previousTemplates.push_back(oldTemplate);  // components that have lost their element still refer to it
  std::size_t oldCount = _components.size();
  GetScope()->Make<ReloadScope>([&] {
    ReloadNodes(*oldTemplate);
    ReloadComponents(*oldTemplate, logsPendingChanges);
    AddErrorMarkers();
  });
  for (std::size_t i = oldCount; i < _components.size(); ++i) {
    _components[i]->Call(&Component::OnCreate);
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
  std::vector<std::size_t> childCounts(matches.size());
  for (std::size_t i = 0; i < matches.size(); ++i) {
    const Template::NodeEntry& entry = _source->nodes[i];
    if (matches[i] != None) {
      _nodes[i]->ApplyChanges(oldTemplate.nodes[matches[i]].state, entry.state);
    }
    if (i > 0 && _nodes[i]->_parent == _nodes[entry.parent].get()) {  // otherwise it was moved elsewhere
      _nodes[i]->SetIndex(childCounts[entry.parent]++);
    }
  }
  for (std::unique_ptr<Node>& node : oldNodes) {
    if (node) {
      node->DetachAndHide();
      _nodes.push_back(std::move(node));
    }
  }
}

void TemplateInstance::ReloadComponents(const Template& oldTemplate, bool logsPendingChanges) {
  std::vector<std::pair<const Element*, const Element*>> reloadedElements;  // new and old
  std::vector<Component*> components;                                       // in drawing order
  auto isUnmatched = [&](const Component& component) {
    return std::ranges::find(components, &component) == components.end();
  };
  for (const Template::ComponentEntry& entry : _source->components) {
    auto isSame = [&](const auto& old) {
      return old->_element && &old->_node == &GetNode(entry.node) && &old->_class == entry.type && isUnmatched(*old);
    };
    auto match = std::ranges::find_if(_components, isSame);
    if (match == _components.end()) {
      AddComponent(entry);
      components.push_back(_components.back().get());
      continue;
    }
    Component& component = **match;
    components.push_back(&component);
    BuildContext context{*this, entry, *_source->theme, component._element, oldTemplate.theme.get()};
    component.ReadSettings();
    reloadedElements.emplace_back(entry.element, component._element);
    component._element = entry.element;
  }
  for (const auto& [element, old] : reloadedElements) {
    if (logsPendingChanges) {
      LogPendingChanges(*element, *old);
    }
  }
  for (const auto& component : _components) {
    bool isPlaceholder = component->_element && component->_element->file->name.empty();
    if (isUnmatched(*component)) {
      components.push_back(component.get());
      component->_element = isPlaceholder ? component->_element : nullptr;
      component->SetEnabled(isPlaceholder && component->IsEnabled());
    }
  }
  for (const auto& node : _nodes) {
    node->_firstComponent = nullptr;
  }
  for (Component* component : components) {
    component->AddToNode();
  }
}

void TemplateInstance::ReloadAll(Stage& stage, Templates& templates) {
  std::vector<core::WeakRef<TemplateInstance>> instances;
  std::vector<const Node*> nodes{&stage.Root()};
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    const Node& node = *nodes[i];
    nodes.insert(nodes.end(), node._children.begin(), node._children.end());
    if (node._instance && &node._instance->Root() == &node) {
      instances.push_back(node._instance);
    }
  }
  std::set<const Template*> loggedTemplates;
  for (const core::WeakRef<TemplateInstance>& instance : instances) {
    std::shared_ptr<const Template> source =
        instance ? templates.Get(instance->_source->name, instance->_source->rootClass) : nullptr;
    if (source && source->isComplete) {  // otherwise a file is probably still being written
      bool isFirst = loggedTemplates.insert(source.get()).second;
      instance->Reload(std::move(source), isFirst);
    }
  }
}

core::Task<> LiveReload::Watch() {
  std::shared_ptr<const Templates::Files> files;
  for (;;) {
    co_await core::Delay(0.25);
    if (!files || files->size() != _templates->LoadedFiles().size()) {
      files = std::make_shared<Templates::Files>(_templates->LoadedFiles());
    }
    if (co_await core::RunOnWorker([files] { return HaveChanged(*files); })) {
      files.reset();
      _templates->ClearCache();
      TemplateInstance::ReloadAll(*_stage, *_templates);
    }
  }
}

}  // namespace scene
