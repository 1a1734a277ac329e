#include "states.h"

#include "engine/core/text.h"
#include "engine/scene/graphics.h"

namespace client {

namespace {

template <class T>
T Parsed(const std::string& text, const Theme& theme) {
  T value{};
  Parse(text, value, theme);
  return value;
}

/// The part of a node whose look changes.
template <class T>
T& PartOf(const Node& node) {
  if (T* part = node.Find<T>()) {
    return *part;
  }
  throw std::logic_error("A state is for a " + std::string(NameOf<T>()) + " that is not there.");
}

/// What a property is in a look that does not name it. Empty if every look has to name it.
std::string Normal(std::string_view property) {
  if (property == "active") {
    return "true";
  }
  if (property == "scale" || property == "opacity") {
    return "1";
  }
  return property == "x" || property == "y" || property == "turn" ? "0" : "";
}

}  // namespace

States::States() {
  const Source& source = Source::Current();
  struct Changed {
    Node* node;
    std::string property;
  };
  std::map<std::string, Changed> all;
  source.part.element->ForEach("State", [&](const Element& element) {
    State& state = _states.emplace_back();
    for (const Element::Attribute& attribute : element.attributes) {
      std::string value;
      Read(element, attribute.name, source.theme, value);
      if (attribute.name == "name") {
        state.name = value;
        continue;
      }
      Changed changed{&GetNode(), attribute.name};
      if (std::size_t point = attribute.name.find('.'); point != std::string::npos) {
        Parse(attribute.name.substr(0, point), changed.node, source.theme);
        changed.property.erase(0, point + 1);
      }
      state.changes[attribute.name] = ChangeOf(changed.node, changed.property, value, source.theme);
      all[attribute.name] = changed;
    }
  });
  for (State& state : _states) {
    for (const auto& [name, changed] : all) {
      std::string normal = Normal(changed.property);
      if (!state.changes.contains(name)) {
        if (normal.empty()) {
          throw std::invalid_argument("the state " + state.name + " does not say " + name);
        }
        state.changes[name] = ChangeOf(changed.node, changed.property, normal, source.theme);
      }
    }
  }
}

States::Change States::ChangeOf(Node* node, const std::string& property, const std::string& value, const Theme& theme) {
  if (property == "active") {
    return [node, isActive = Parsed<bool>(value, theme)] { node->SetActive(isActive); };
  }
  if (property == "scale") {
    return [node, scale = Parsed<float>(value, theme)] { node->SetScale(scale); };
  }
  if (property == "fill") {
    return [node, fill = Parsed<draw::Fill>(value, theme)] { PartOf<Box>(*node).SetFill(fill); };
  }
  if (property == "colour") {
    return [node, colour = Parsed<Colour>(value, theme)] { PartOf<Text>(*node).SetColour(colour); };
  }
  if (property == "tint") {
    return [node, tint = Parsed<draw::Fill>(value, theme)] {
      if (auto* picture = node->Find<Picture>()) {
        picture->SetTint(tint);
      } else {
        PartOf<Text>(*node).SetTint(tint);
      }
    };
  }
  if (property == "width" || property == "height") {
    return [node, axis = property == "width" ? Width : Height, size = Parsed<float>(value, theme)] {
      node->SetSize(axis, size);
    };
  }
  if (property == "picture") {
    auto picture = Inject<draw::Fonts>()->FindPicture(value);
    if (!picture) {
      throw std::invalid_argument("there is no picture " + value);
    }
    return [node, picture] { PartOf<Picture>(*node).SetPicture(picture); };
  }
  if (property == "state") {
    return [node, value] { PartOf<States>(*node).ApplyItems(value); };
  }
  return [node, changed = Parsed<Property>(property, theme), number = Parsed<float>(value, theme)] {
    node->Set(changed, number);
  };
}

bool States::ApplyItems(std::string_view name) {
  auto find = [this](std::string_view wanted) {
    return std::ranges::find_if(_states, [&](const State& state) { return EqualsIgnoringCase(state.name, wanted); });
  };
  auto found = find(name);
  if (found == _states.end()) {
    found = find(*_default);
  }
  if (found == _states.end()) {
    return false;
  }
  for (const auto& [changed, change] : found->changes) {
    change();
  }
  return true;
}

}  // namespace client
