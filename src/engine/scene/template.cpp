#include "template.h"

#include "animator.h"
#include "copy.h"
#include "film.h"
#include "graphics.h"
#include "layout.h"
#include "particles.h"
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
  read("group", state.isGroup);
  read("mask", state.isMask);
  if (element.Find("clip")) {
    read("clip", state.clip.emplace());
  }
  return state;
}

/// LobbyScreen for lobby_screen, and for all other ways to write it.
std::string PlainName(const std::string& text) {
  std::string name;
  bool isFirst = true;
  for (char letter : text) {
    if (letter != '_') {
      name += isFirst ? static_cast<char>(std::toupper(static_cast<unsigned char>(letter))) : letter;
    }
    isFirst = letter == '_';
  }
  return name;
}

}  // namespace

/// Turns elements into the nodes and parts of a template. What is wrong is reported and left out.
struct Templates::Builder {
  Templates& templates;
  Template& result;

  /// Adds an element with all that is inside, the parts of which come first.
  void Add(Element&& source, std::size_t parent) {
    std::size_t node = result.nodes.size();
    std::string name = NameOf(source);
    Name(source, node);
    while (source.name == "Use") {
      source = Open(source);
      Name(source, node);
    }
    if (node == 0 && result.root && !result.root->isAttached && source.name != result.root->name) {
      source.Report("this has to be a " + std::string(result.root->name));
      source.name = result.root->name;
    }
    result.theme->Apply(source);
    source.HandOver();
    std::vector<Element> inside = std::exchange(source.inside, {});
    Element& element = result.elements.emplace_back(std::move(source));  // which stays there, as its parts refer to it
    result.nodes.push_back({parent, &element, ReadState(element, *result.theme)});
    result.nodes.back().state.name = name;

    std::vector<Template::Part> parts;
    auto add = [&](const std::string& type) {
      if (const Class* known = templates.FindClass(type)) {
        parts.push_back({known, &element, node});
      } else {
        element.Report(type + " is no known class");
      }
    };
    if (element.Find("fill") && element.name != "Box") {
      add("Box");
    }
    if (const std::string* layout = element.Find("layout")) {
      add(*layout);
    }
    for (Element& child : inside) {
      const Class* type = templates.FindClass(child.name);
      if (type && type->isAttached) {
        Name(child, node);
        result.theme->Apply(child);
        child.HandOver();
        parts.push_back({type, &result.elements.emplace_back(std::move(child)), node});
      } else if (type || child.name == "Node" || child.name == "Use") {
        Add(std::move(child), node);
      } else {
        element.inside.push_back(std::move(child));
      }
    }
    if (element.name != "Node") {
      add(element.name);
    }
    result.parts.insert(result.parts.end(), parts.begin(), parts.end());
  }

  /// The root of the used file, with all that `use` has as well.
  Element Open(const Element& use) {
    const std::string* name = use.Find("template");
    Element root;
    if (!name || result.files.size() > 1000) {
      use.Report(name ? "the file uses itself" : "there is no template");
    } else {
      Try(use, [&] { root = templates.Load(result.files.emplace_back(*name)); });
    }
    if (!use.faults.empty()) {
      result.isWhole = false;
      return {.name = "Node", .inside = use.inside, .file = use.file, .faults = use.faults};
    }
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
    const std::string* used = element.name == "Use" ? element.Find("template") : nullptr;
    return id ? *id : used ? *used : element.name;
  }

  static void Name(const Element& element, std::size_t node) {
    const std::string* id = element.Find("id");
    if (id && !element.file->ids.emplace(*id, node).second) {
      element.Report("another element has this id");
    }
  }
};

Templates::Templates(std::vector<std::filesystem::path> folders) : _folders(std::move(folders)) {
  Add<Animator, Body, Box, Column, Film, Grid, OffStage, Particles, Picture, Piece, Row, Space, Text>();
}

std::shared_ptr<const Template> Templates::Get(const std::string& name, const Class* root) {
  std::shared_ptr<const Template>& known = _templates[name];
  if (!known || (root && known->root != root)) {
    if (!_theme) {
      LoadTheme();
    }
    auto read = std::make_shared<Template>(Template{.name = name, .root = root, .theme = _theme});
    File& caller = read->files.emplace_back(name);
    Builder{*this, *read}.Add({.name = "Use", .attributes = {{"template", name}}, .file = &caller}, 0);
    known = std::move(read);
  }
  return known;
}

void Templates::LoadTheme() {
  File file{"Theme"};
  Element theme{.name = "Theme", .file = &file};
  Try(theme, [&] { theme = Load(file); });
  _theme = std::make_shared<Theme>(theme);
}

const Class* Templates::FindClass(std::string_view name) const {
  auto found = _classes.find(name);
  return found == _classes.end() ? nullptr : found->second;
}

Element Templates::Load(File& file) {
  std::string name = PlainName(file.name);
  if (!_paths.contains(name)) {
    FindPaths();
  }
  auto found = _paths.find(name);
  if (found == _paths.end()) {
    throw std::invalid_argument("there is no template " + file.name);
  }
  const std::filesystem::path& path = found->second;
  std::error_code isMissing;
  _files[path] = std::filesystem::last_write_time(path, isMissing);
  return Element::Load(path, &file);
}

const std::map<std::string, std::filesystem::path>& Templates::Paths() {
  if (_paths.empty()) {
    FindPaths();
  }
  return _paths;
}

void Templates::FindPaths() {
  _paths.clear();
  for (const std::filesystem::path& folder : _folders) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      if (entry.path().extension() == ".xml") {
        auto [known, isNew] = _paths.emplace(PlainName(entry.path().stem()), entry.path());
        if (!isNew) {
          core::LogError("{0} has the name of {1}", entry.path().string(), known->second.string());
        }
      }
    }
  }
}

void Templates::Forget() {
  _templates.clear();
  _theme.reset();
  _files.clear();
}

}  // namespace scene
