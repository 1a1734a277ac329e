#include "template.h"

#include "animator.h"
#include "copy.h"
#include "graphics.h"
#include "layout.h"
#include "piece.h"
#include "stage.h"

namespace scene {

namespace {

NodeState ReadState(const Element& element, const Theme& theme) {
  NodeState state;
  auto read = [&](std::string_view attribute, auto& value) { Read(element, attribute, theme, value); };
  auto readBoth = [&](std::string_view attribute, float& first, float& second) {
    Point both{first, second};
    read(attribute, both);
    first = both.x;
    second = both.y;
  };
  auto& [x, y] = state.placement.axes;
  read("anchor", state.placement);
  readBoth("pivot", x.pivot, y.pivot);
  Margins margin;
  read("margin", margin);
  for (Axis axis : {Width, Height}) {
    state.placement.axes[axis].before = margin.Before(axis);
    state.placement.axes[axis].after = margin.After(axis);
  }
  read("width", x.size);
  read("height", y.size);
  read("leastWidth", x.least);
  read("leastHeight", y.least);
  read("mostWidth", x.most);
  read("mostHeight", y.most);
  readBoth("weight", x.weight, y.weight);
  read("aspect", state.placement.aspect);

  auto& [left, top, scaleX, scaleY, turn, opacity] = state.pose;
  read("x", left);
  read("y", top);
  readBoth("scale", scaleX, scaleY);
  read("turn", turn);
  read("opacity", opacity);
  read("active", state.isActive);
  read("touch", state.isTouched);
  if (element.Find("clip")) {
    read("clip", state.clip.emplace());
  }
  return state;
}

}  // namespace

/// Turns elements into the nodes and parts of a template.
struct Templates::Builder {
  Templates& templates;
  Template& result;

  /// Adds an element with all that is inside, the parts of which come first.
  void Add(Element&& source, std::size_t parent) {
    std::size_t node = result.nodes.size();
    std::string name = NameOf(source);
    Name(source, node);
    while (source.name == "Use") {
      source = Locate(source, [&] { return Open(source); });
      Name(source, node);
    }
    ApplyStyle(source);
    std::vector<Element> inside = std::exchange(source.inside, {});
    Element& element = result.elements.emplace_back(std::move(source));  // which stays there, as its parts refer to it
    result.nodes.push_back({parent, Locate(element, [&] { return ReadState(element, *result.theme); })});
    result.nodes.back().state.name = name;

    std::vector<Template::Part> parts;
    if (element.Find("fill") && element.name != "Box") {
      parts.push_back({&ClassOf<Box>, &element, node});
    }
    if (const std::string* layout = element.Find("layout")) {
      parts.push_back({&GetClass(*layout, element), &element, node});
    }
    for (Element& child : inside) {
      const Class* type = templates.FindClass(child.name);
      if (type && type->isAttached) {
        Name(child, node);
        ApplyStyle(child);
        parts.push_back({type, &result.elements.emplace_back(std::move(child)), node});
      } else if (type || child.name == "Node" || child.name == "Use") {
        Add(std::move(child), node);
      } else {
        element.inside.push_back(std::move(child));
      }
    }
    if (element.name != "Node") {
      parts.push_back({&GetClass(element.name, element), &element, node});
    }
    result.parts.insert(result.parts.end(), parts.begin(), parts.end());
  }

  void ApplyStyle(Element& element) {
    Locate(element, [&] {
      result.theme->Apply(element);
      element.HandOver();
    });
  }

  const Class& GetClass(const std::string& name, const Element& element) {
    const Class* type = templates.FindClass(name);
    if (!type) {
      Locate(element, [&] { throw std::invalid_argument(name + " is no known class"); });
    }
    return *type;
  }

  /// The root of the used file, with all that `use` has as well.
  Element Open(const Element& use) {
    const std::string* path = use.Find("template");
    if (!path || result.files.size() > 1000) {
      throw std::invalid_argument(path ? "the file uses itself" : "there is no template");
    }
    Element root = templates.Load(result.files.emplace_back(*path));
    std::vector<Element::Attribute> attributes = std::exchange(root.attributes, {});
    for (const Element::Attribute& attribute : use.attributes) {
      if (attribute.name != "template" && attribute.name != "id") {
        root.Add(attribute);
      }
    }
    for (const Element::Attribute& attribute : attributes) {
      root.Add(attribute);
    }
    if (!root.ReplaceContent(use.inside)) {
      root.inside.insert(root.inside.end(), use.inside.begin(), use.inside.end());
    }
    return root;
  }

  /// What the node for an element is called.
  static std::string NameOf(const Element& element) {
    const std::string* id = element.Find("id");
    const std::string* path = element.name == "Use" ? element.Find("template") : nullptr;
    return id ? *id : path ? path->substr(path->rfind('/') + 1) : element.name;
  }

  static void Name(const Element& element, std::size_t node) {
    const std::string* id = element.Find("id");
    if (id && !element.file->ids.emplace(*id, node).second) {
      Locate(element, [] { throw std::invalid_argument("another element has this id"); });
    }
  }
};

Templates::Templates(std::filesystem::path folder) : _folder(std::move(folder)) {
  Add<Animator, Body, Box, Column, Grid, Picture, Piece, Row, Space, Text>();
}

std::shared_ptr<const Template> Templates::Get(const std::string& path) {
  ForgetChanged();
  std::shared_ptr<const Template>& known = _templates[path];
  if (!known) {
    if (!_theme) {
      File file{"theme"};
      _theme = std::make_shared<Theme>(Load(file));
    }
    auto read = std::make_shared<Template>();
    read->theme = _theme;
    File caller{path};
    Builder{*this, *read}.Add({.name = "Use", .attributes = {{"template", path}}, .file = &caller}, 0);
    known = std::move(read);
  }
  return known;
}

const Class* Templates::FindClass(std::string_view name) const {
  auto found = _classes.find(name);
  return found == _classes.end() ? nullptr : found->second;
}

Element Templates::Load(File& file) {
  std::filesystem::path path = _folder / (file.path + ".xml");
  Element root = Element::Load(path, &file);
  _files[path] = std::filesystem::last_write_time(path);
  return root;
}

/// Looks twice a second at most, as a list may copy many rows in a frame.
void Templates::ForgetChanged() {
  double now = core::Loop::Current().RealTime.Now();
  if (now < _nextLook) {
    return;
  }
  _nextLook = now + 0.5;
  std::error_code isGone;
  for (const auto& [path, time] : _files) {
    if (std::filesystem::last_write_time(path, isGone) != time) {
      _templates.clear();
      _theme.reset();
      _files.clear();
      return;
    }
  }
}

}  // namespace scene
