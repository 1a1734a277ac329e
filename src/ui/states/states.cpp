/*
 * Turns the State elements of a view into a table of ready-made setter functions, one map for each
 * state, and runs one state's setters on request. The constructor does the parsing: each attribute
 * becomes a target node, a property name and a function that holds the parsed value. It then fills
 * the gaps, so that all states set the same attributes and a switch doesn't depend on the state
 * before it. ApplyItems only finds a state by name and calls its functions.
 */
#include "states.h"

#include "engine/core/text.h"
#include "engine/scene/graphics.h"

namespace client {

namespace {

// Wraps the form of Parse that writes to a reference, so that the captures in MakeChange can be
// initialised directly with the result.
template <class T>
T ParseAs(const std::string& text, const Theme& theme) {
  T value{};
  Parse(text, value, theme);
  return value;
}

/// Returns the node's component of type `T`. Throws if there is none.
template <class T>
T& GetComponent(const Node& node) {
  if (T* component = node.Find<T>()) {
    return *component;
  }
  throw std::logic_error("A state changes a " + std::string(NameOf<T>()) + ", but the node has none");
}

/// Returns the value that a property has in states that do not set it. Returns an empty string if the property has no
/// default value, so that every state must set it.
std::string DefaultValueOf(std::string_view property) {
  // The name comes without the node id, so "opacity" and "face.opacity" both default to 1.
  if (property == "active") {
    return "true";
  }
  if (property == "scale" || property == "opacity") {
    return "1";
  }
  return property == "x" || property == "y" || property == "rotation" ? "0" : "";
}

}  // namespace

States::States() {
  const BuildContext& context = BuildContext::Current();
  // Collects the attributes of all states. The loop after this one needs the full set, because a
  // later state can bring in an attribute that an earlier one lacks.
  std::map<std::string, ChangedProperty> changedProperties;  // by attribute
  context.component.element->ForEachChild("State", [&](const Element& element) {
    State& state = _states.emplace_back();
    for (const Element::Attribute& attribute : element.attributes) {
      const std::string& value = *element.ReadAttribute(attribute.name);  // unlike attribute.value, marks it as read
      if (attribute.name == "name") {
        state.name = value;
      } else {
        ChangedProperty property = ParseProperty(attribute.name, context.theme);
        state.changes[attribute.name] = MakeChange(property, value, context.theme);
        changedProperties[attribute.name] = property;
      }
    }
  });
  // If Green sets lock.active="false" and Grey omits it, Grey gets lock.active="true" here.
  // Without this, switching from Green to Grey would leave the lock inactive.
  for (State& state : _states) {
    for (const auto& [attribute, property] : changedProperties) {
      if (state.changes.contains(attribute)) {
        continue;
      }
      std::string defaultValue = DefaultValueOf(property.name);
      if (defaultValue.empty()) {
        throw std::invalid_argument("the state " + state.name + " does not set " + attribute);
      }
      state.changes[attribute] = MakeChange(property, defaultValue, context.theme);
    }
  }
}

/// Parses an attribute such as "opacity" for this node, or "face.opacity" for the node with the id "face".
States::ChangedProperty States::ParseProperty(const std::string& attribute, const Theme& theme) const {
  std::size_t dot = attribute.find('.');
  if (dot == std::string::npos) {
    return {&GetNode(), attribute};
  }
  Node* node = nullptr;
  Parse(attribute.substr(0, dot), node, theme);
  return {node, attribute.substr(dot + 1)};
}

// Parses the value now and captures the result, so applying a state later parses nothing.
// Components are looked up only when the change runs, so a node without the needed one throws at
// that point, not here. The functions keep a plain pointer to the node, which must still exist
// when they run.
States::Change States::MakeChange(const ChangedProperty& changedProperty, const std::string& value,
                                  const Theme& theme) {
  const auto& [node, property] = changedProperty;
  if (property == "active") {
    return [node, isActive = ParseAs<bool>(value, theme)] { node->SetActive(isActive); };
  }
  if (property == "scale") {
    return [node, scale = ParseAs<float>(value, theme)] { node->SetScale(scale); };
  }
  if (property == "fill") {
    return [node, fill = ParseAs<draw::Fill>(value, theme)] { GetComponent<Box>(*node).SetFill(fill); };
  }
  if (property == "colour") {
    return [node, colour = ParseAs<Colour>(value, theme)] { GetComponent<Text>(*node).SetColour(colour); };
  }
  if (property == "tint") {
    return [node, tint = ParseAs<draw::Fill>(value, theme)] {
      // A picture takes precedence over a text. GetComponent throws only if the node has neither.
      if (auto* picture = node->Find<Picture>()) {
        picture->SetTint(tint);
      } else {
        GetComponent<Text>(*node).SetTint(tint);
      }
    };
  }
  if (property == "width" || property == "height") {
    return [node, axis = property == "width" ? Width : Height, size = ParseAs<float>(value, theme)] {
      node->SetSize(axis, size);
    };
  }
  if (property == "picture") {
    auto picture = Inject<draw::Fonts>()->FindPicture(value);
    if (!picture) {
      throw std::invalid_argument("unknown picture " + value);
    }
    return [node, picture] { GetComponent<Picture>(*node).SetPicture(picture); };
  }
  if (property == "state") {
    // The name isn't checked here. If the other node doesn't know it, that node falls back to its
    // own default state, and a result of false is dropped.
    return [node, value] { GetComponent<States>(*node).ApplyItems(value); };
  }
  // The remaining names, such as x, y, rotation and opacity, must be ones that Property can be
  // parsed from, and take a number.
  return [node, parsedProperty = ParseAs<Property>(property, theme), number = ParseAs<float>(value, theme)] {
    node->Set(parsedProperty, number);
  };
}

// If two states share a name, the first one wins. The pointer stays valid because _states no
// longer changes after the constructor.
const States::State* States::FindState(std::string_view name) const {
  for (const State& state : _states) {
    if (EqualsIgnoringCase(state.name, name)) {  // the server sends some of the names, perhaps in another case
      return &state;
    }
  }
  return nullptr;
}

bool States::ApplyItems(std::string_view name) {
  const State* state = FindState(name);
  if (!state) {
    state = FindState(*_defaultState);
  }
  if (!state) {
    return false;
  }
  // The map is sorted, so changes run in alphabetical order of their attributes, not in template
  // order: "height" comes before "width".
  for (const auto& [attribute, change] : state->changes) {
    change();
  }
  return true;
}

}  // namespace client
