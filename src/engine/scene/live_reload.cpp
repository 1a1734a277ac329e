#include "live_reload.h"

#include <set>

#include "copy.h"
#include "layout.h"
#include "stage.h"

namespace scene {

namespace {

constexpr std::size_t None = -1;

/// For each node of a template the one that it has been before: of the same name, in the same place.
std::vector<std::size_t> Match(const Template& now, const Template& before) {
  std::vector<std::size_t> matches(now.nodes.size(), None);
  std::vector<bool> isTaken(before.nodes.size());
  matches[0] = 0;
  for (std::size_t i = 1; i < matches.size(); ++i) {
    std::size_t parent = matches[now.nodes[i].parent];
    for (std::size_t j = 1; j < isTaken.size() && parent != None && matches[i] == None; ++j) {
      const Template::Place& place = before.nodes[j];
      if (!isTaken[j] && place.parent == parent && place.state.name == now.nodes[i].state.name) {
        matches[i] = j;
        isTaken[j] = true;
      }
    }
  }
  return matches;
}

/// What an attribute says, with the values of the theme in place of their names.
std::string Resolve(const Element& element, std::string_view attribute, const Theme& theme) {
  std::string resolved;
  if (const std::string* text = element.Find(attribute)) {
    for (Words words(*text, theme); !words.IsEnd();) {
      resolved.append(" ").append(words.Next());
    }
  }
  return resolved;
}

bool IsSame(const Element& a, const Theme& themeA, const Element& b, const Theme& themeB) {
  auto isSame = [&](const Element::Attribute& own) {
    return Resolve(a, own.name, themeA) == Resolve(b, own.name, themeB);
  };
  auto areSame = [&](const Element& one, const Element& other) { return IsSame(one, themeA, other, themeB); };
  return a.name == b.name && std::ranges::all_of(a.attributes, isSame) && std::ranges::all_of(b.attributes, isSame) &&
         std::ranges::equal(a.inside, b.inside, areSame);
}

/// Tells what somebody has changed, and an open view has not read.
void TellWhatWaits(const Element& element, const Element& before) {
  for (const Element::Attribute& attribute : element.attributes) {
    auto isSame = [&](const auto& old) { return old.name == attribute.name && old.value == attribute.value; };
    if (!attribute.isRead && std::ranges::none_of(before.attributes, isSame)) {
      core::LogWarning("{0}: <{1}>: {2} counts when the view is opened anew, if anything reads it", element.file->name,
                       element.name, attribute.name);
    }
  }
}

bool HaveChanged(const Templates::Files& files) {
  std::error_code isMissing;
  auto hasChanged = [&](const auto& file) {
    return std::filesystem::last_write_time(file.first, isMissing) != file.second;
  };
  return std::ranges::any_of(files, hasChanged);
}

/// What is added to an open copy, and ends with it.
class Addition final : public core::View {
 public:
  explicit Addition(const std::function<void()>& add) { add(); }
};

}  // namespace

bool Source::HasChanged(std::string_view attribute) const {
  if (!before) {
    return true;
  }
  return attribute.empty() ? !IsSame(*before, *themeBefore, *part.element, theme)
                           : Resolve(*before, attribute, *themeBefore) != Resolve(*part.element, attribute, theme);
}

void Node::Renew(const NodeState& before, const NodeState& now) {
  if (before.placement != now.placement) {
    SetPlacement(now.placement);
  }
  for (std::size_t i = 0; i < now.pose.size(); ++i) {
    if (before.pose[i] != now.pose[i]) {
      Set(static_cast<Property>(i), now.pose[i]);
    }
  }
  if (before.clip != now.clip) {
    _state.clip = now.clip;
  }
  _state.isGroup = before.isGroup != now.isGroup ? now.isGroup : _state.isGroup;
  _state.isMask = now.isMask;
  if (before.isTouched != now.isTouched) {
    SetTouched(now.isTouched);
  }
  if (before.isActive != now.isActive) {
    SetActive(now.isActive);
  }
}

void Copy::Renew(std::shared_ptr<const Template> source, bool tellsWhatWaits) {
  std::shared_ptr<const Template> before = std::exchange(_source, std::move(source));
  _sourcesBefore.push_back(before);  // parts that go on without an element refer to theirs
  std::size_t countBefore = _components.size();
  Home()->Make<Addition>([&] {
    RenewNodes(*before);
    RenewParts(*before, tellsWhatWaits);
    MarkFaults();
  });
  for (std::size_t i = countBefore; i < _components.size(); ++i) {
    _components[i]->Call(&Component::OnCreate);
  }
  for (const auto& node : _nodes) {
    node->SyncShown();
    node->MarkLayout();
    node->MarkPicture();
  }
  for (const auto& component : _components) {
    component->SyncRunning();
  }
}

void Copy::RenewNodes(const Template& before) {
  std::vector<std::unique_ptr<Node>> old = std::exchange(_nodes, {});
  std::vector<std::size_t> matches = Match(*_source, before);
  for (std::size_t i = 0; i < matches.size(); ++i) {
    const Template::Place& place = _source->nodes[i];
    if (matches[i] == None) {
      AddNode(_nodes[place.parent].get(), place.state);
    } else {
      _nodes.push_back(std::move(old[matches[i]]));
    }
  }
  std::vector<std::size_t> counts(matches.size());
  for (std::size_t i = 0; i < matches.size(); ++i) {
    const Template::Place& place = _source->nodes[i];
    if (matches[i] != None) {
      _nodes[i]->Renew(before.nodes[matches[i]].state, place.state);
    }
    if (i > 0 && _nodes[i]->_parent == _nodes[place.parent].get()) {  // else it has been moved elsewhere
      _nodes[i]->SetIndex(counts[place.parent]++);
    }
  }
  for (std::unique_ptr<Node>& node : old) {
    if (node) {
      node->Leave();
      _nodes.push_back(std::move(node));
    }
  }
}

void Copy::RenewParts(const Template& before, bool tellsWhatWaits) {
  std::vector<std::pair<const Element*, const Element*>> taken;  // those now and before
  std::vector<Component*> parts;                                 // in the order in which they are drawn
  auto isFree = [&](const Component& component) { return std::ranges::find(parts, &component) == parts.end(); };
  for (const Template::Part& part : _source->parts) {
    auto isSame = [&](const auto& old) {
      return old->_element && &old->_node == &GetNode(part.node) && &old->_class == part.type && isFree(*old);
    };
    auto known = std::ranges::find_if(_components, isSame);
    if (known == _components.end()) {
      AddPart(part);
      parts.push_back(_components.back().get());
      continue;
    }
    Component& component = **known;
    parts.push_back(&component);
    Source source{*this, part, *_source->theme, component._element, before.theme.get()};
    component.OnRead();
    taken.emplace_back(part.element, component._element);
    component._element = part.element;
  }
  for (const auto& [element, old] : taken) {
    if (tellsWhatWaits) {
      TellWhatWaits(*element, *old);
    }
  }
  for (const auto& component : _components) {
    bool isMadeUp = component->_element && component->_element->file->name.empty();
    if (isFree(*component)) {
      parts.push_back(component.get());
      component->_element = isMadeUp ? component->_element : nullptr;
      component->SetEnabled(isMadeUp && component->IsEnabled());
    }
  }
  for (const auto& node : _nodes) {
    node->_components = nullptr;
  }
  for (Component* component : parts) {
    component->Link();
  }
}

void Copy::RenewAll(Stage& stage, Templates& templates) {
  std::vector<core::Ref<Copy>> copies;
  std::vector<const Node*> nodes{&stage.Root()};
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    const Node& node = *nodes[i];
    nodes.insert(nodes.end(), node._children.begin(), node._children.end());
    if (node._copy && &node._copy->Root() == &node) {
      copies.push_back(node._copy);
    }
  }
  std::set<const Template*> told;
  for (const core::Ref<Copy>& copy : copies) {
    std::shared_ptr<const Template> source = copy ? templates.Get(copy->_source->name, copy->_source->root) : nullptr;
    if (source && source->isWhole) {  // else somebody is still writing
      bool isFirst = told.insert(source.get()).second;
      copy->Renew(std::move(source), isFirst);
    }
  }
}

core::Task<> LiveReload::Watch() {
  std::shared_ptr<const Templates::Files> files;
  for (;;) {
    co_await core::Delay(0.25);
    if (!files || files->size() != _templates->Read().size()) {
      files = std::make_shared<Templates::Files>(_templates->Read());
    }
    if (co_await core::OnWorker([files] { return HaveChanged(*files); })) {
      files.reset();
      _templates->Forget();
      Copy::RenewAll(*_stage, *_templates);
    }
  }
}

}  // namespace scene
