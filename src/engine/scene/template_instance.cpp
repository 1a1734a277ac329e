#include "template_instance.h"

#include "graphics.h"
#include "layout.h"
#include "space.h"
#include "stage.h"

namespace scene {

const BuildContext& BuildContext::Current() {
  if (!innermostContext) {
    throw std::logic_error("Only a template can create components");
  }
  return *innermostContext;
}

Node* BuildContext::FindNode(std::string_view id) const {
  const auto& ids = component.element->file->ids;
  auto found = ids.find(id);
  return found == ids.end() ? nullptr : &instance.GetNode(found->second);
}

void Parse(const std::string& text, Node*& value, const Theme&) {
  value = BuildContext::Current().FindNode(text);
  if (!value) {
    throw std::invalid_argument("there is no node with the id " + text);
  }
}

Node& BuildContext::MakePlaceholder(std::string_view type, std::string_view id) const {
  // All placeholders share this element. It has no attributes, so their settings keep the default values.
  static TemplateFile emptyFile;
  static const Element PlaceholderElement{.file = &emptyFile, .isPlaceholder = true};
  const ComponentClass* componentClass = core::Scope::Current().Get<Templates>().FindClass(type);
  std::string error = "there is no " + std::string(type) + " with the id " + std::string(id);
  bool canMakePlaceholder = componentClass || type == "Node";
  if (!canMakePlaceholder) {
    throw std::invalid_argument(error);
  }
  component.element->Report(error);
  // Stand in for the missing node, so that the component that refers to it still works.
  Node& node = instance.AddNode(&instance.GetNode(component.node), {.name = std::string(id), .isActive = false});
  if (componentClass) {
    instance.AddComponent({componentClass, &PlaceholderElement, instance.NodeCount() - 1});
  }
  return node;
}

TemplateInstance::TemplateInstance(Stage& stage, std::shared_ptr<const Template> source)
    : _stage(stage), _source(std::move(source)) {
  // Tear down before the scope disposes anything, because the last hooks may still use all of its objects.
  core::Scope::Current().Disposing.Add(this, [this](core::Scope&) { TearDown(); });
  _nodes.reserve(_source->nodes.size());
  for (const Template::NodeEntry& entry : _source->nodes) {
    Node* parent = _nodes.empty() ? nullptr : _nodes[entry.parent].get();
    AddNode(parent, entry.state);
  }
  _components.reserve(_source->components.size());
  for (const Template::ComponentEntry& entry : _source->components) {
    AddComponent(entry);
  }
  if (!_source->hasReportedUnknownNames) {
    _source->hasReportedUnknownNames = true;
    std::ranges::for_each(_source->elements, &Element::ReportUnknownNames);
  }
  AddErrorMarkers();
}

Node& TemplateInstance::AddNode(Node* parent, const NodeState& state) {
  Node& node = *_nodes.emplace_back(std::make_unique<Node>(_stage, this, state));
  if (parent) {
    node._parent = parent;
    parent->_children.push_back(&node);
  }
  return node;
}

/// Creates a component. If its element is invalid, reports the error. Then returns null, or throws the error if the
/// component is the required root of the template.
Component* TemplateInstance::AddComponent(const Template::ComponentEntry& entry) {
  try {
    BuildContext context{*this, entry, *_source->theme};  // used by the constructor of the component
    std::unique_ptr<Component> component = entry.type->make();
    return _components.emplace_back(std::move(component)).get();
  } catch (const std::exception& exception) {
    entry.element->Report(exception.what());
    bool isErrorInTemplate = dynamic_cast<const std::invalid_argument*>(&exception);
    bool isRequired = entry.type == _source->requiredRootClass;
    if (isRequired || !isErrorInTemplate) {
      throw;
    }
    RemoveReferencesToFailedComponent(GetNode(entry.node));
    return nullptr;
  }
}

/// The constructor of Component has already added the component to the node when the constructor of its subclass throws
/// an exception.
void TemplateInstance::RemoveReferencesToFailedComponent(Node& node) {
  node._firstComponent = nullptr;
  for (const auto& component : _components) {
    if (&component->_node == &node) {
      component->AddToNode();
    }
  }
  node._layout = node.Find<Layout>();
  node._body = node.Find<Body>();
  node._space = node.Find<Space>();
}

void TemplateInstance::AddErrorMarkers() {
  std::vector<std::size_t> markedNodes;
  auto markErrors = [&](const Element& element, std::size_t nodeIndex) {
    bool hasMarker = std::ranges::find(markedNodes, nodeIndex) != markedNodes.end();
    if (!element.errors.empty() && !hasMarker) {
      markedNodes.push_back(nodeIndex);
      AddComponent({&ClassOf<ErrorMarker>, &element, nodeIndex});
    }
  };
  for (std::size_t i = 0; i < _source->nodes.size(); ++i) {
    markErrors(*_source->nodes[i].element, i);
  }
  for (const Template::ComponentEntry& entry : _source->components) {
    markErrors(*entry.element, entry.node);
  }
}

void TemplateInstance::AttachTo(Node& parent) {
  for (const auto& component : _components) {
    component->TryOrLog(&Component::OnCreate);
  }
  if (_isDestroyed) {  // by one of these hooks
    return;
  }
  if (parent.IsDestroyed()) {
    Destroy();
    throw std::logic_error("Can't make a view in a destroyed node");
  }
  Root().SetParent(parent);
}

void TemplateInstance::TearDown() {
  _isDestroyed = true;
  for (const auto& node : _nodes) {
    bool isInsideOtherInstance = node->_parent && node->_parent->_instance != this;
    if (isInsideOtherInstance) {  // the root, and nodes that were moved elsewhere
      node->DetachAndHide();
    }
    node->UpdateVisibility();  // still due if a hook destroys the view while it is being hidden
  }
  for (const auto& component : _components | std::views::reverse) {
    component->UpdateRunningState();
    component->TryOrLog(&Component::OnDestroy);
  }
  RemoveForeignChildren();
}

/// Destroys the template instances inside this one, and detaches individual nodes that belong to other instances.
void TemplateInstance::RemoveForeignChildren() {
  for (const auto& node : _nodes) {
    for (Node* child : std::vector(node->_children)) {
      bool isRootOfOtherInstance = child == &child->_instance->Root();
      if (isRootOfOtherInstance) {
        child->Destroy();
      } else if (child->_instance != this) {
        child->DetachAndHide();
      }
    }
  }
}

Node& GetStageRoot(core::Scope& scope) { return scope.Get<Stage>().Root(); }

Node& MakeNode(core::Scope& scope, const std::string& name, Node& parent, const ComponentClass* rootClass) {
  TemplateInstance& instance =
      scope.Make<TemplateInstance>(parent.GetStage(), scope.Get<Templates>().Get(name, rootClass));
  instance.AttachTo(parent);
  return instance.Root();
}

}  // namespace scene
