#include "template.h"

#include "animator.h"
#include "graphics.h"
#include "layout.h"
#include "lottie_picture.h"
#include "particles.h"
#include "piece.h"
#include "stage.h"
#include "template_instance.h"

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
  auto& [horizontal, vertical] = state.placement.axes;
  read("anchor", state.placement);  // also sets the pivots, which the next attribute can override
  readBoth("pivot", horizontal.pivot, vertical.pivot);
  Margins margin;
  read("margin", margin);
  for (Axis axis : {Width, Height}) {
    state.placement.axes[axis].leadingMargin = margin.Leading(axis);
    state.placement.axes[axis].trailingMargin = margin.Trailing(axis);
  }
  read("width", horizontal.size);
  read("height", vertical.size);
  read("minWidth", horizontal.minSize);
  read("minHeight", vertical.minSize);
  read("maxWidth", horizontal.maxSize);
  read("maxHeight", vertical.maxSize);
  readBoth("weight", horizontal.weight, vertical.weight);
  read("aspect", state.placement.aspect);

  auto& [x, y, scaleX, scaleY, rotation, opacity] = state.properties;
  read("x", x);
  read("y", y);
  readBoth("scale", scaleX, scaleY);
  read("rotation", rotation);
  read("opacity", opacity);
  read("active", state.isActive);
  read("touchable", state.isTouchable);
  read("group", state.isGroup);
  read("mask", state.isMask);
  if (element.ReadAttribute("clipRadius")) {
    read("clipRadius", state.clipRadius.emplace());
  }
  return state;
}

/// Converts names such as lobby_screen to LobbyScreen. Does not change names that are already in this form.
std::string ToPascalCase(const std::string& text) {
  std::string name;
  bool isWordStart = true;
  for (char letter : text) {
    if (letter == '_') {
      isWordStart = true;
      continue;
    }
    name += isWordStart ? static_cast<char>(std::toupper(static_cast<unsigned char>(letter))) : letter;
    isWordStart = false;
  }
  return name;
}

}  // namespace

/// Converts elements to the nodes and components of a template. Reports and skips invalid ones.
struct Templates::Builder {
  Templates& templates;
  Template& result;

  /// Adds an element and its descendants. The components of the descendants are added first.
  void AddElement(Element&& source, std::size_t parentIndex) {
    std::size_t nodeIndex = result.nodes.size();
    std::string name = NameOf(source);
    RegisterId(source, nodeIndex);
    while (source.name == "Use") {
      source = ExpandUse(source);
      RegisterId(source, nodeIndex);  // the used file has its own id for the same node
    }
    if (nodeIndex == 0) {
      RequireRootClass(source);
    }
    ApplyAttributes(source);
    std::vector<Element> children = std::exchange(source.children, {});
    // Store the element in the result, because its components refer to it.
    Element& element = result.elements.emplace_back(std::move(source));
    result.nodes.push_back({parentIndex, &element, ReadState(element, *result.theme)});
    result.nodes.back().state.name = name;

    std::vector<Template::ComponentEntry> components;  // of this node
    if (element.ReadAttribute("fill") && element.name != "Box") {
      AddComponent("Box", element, nodeIndex, components);
    }
    if (const std::string* layout = element.ReadAttribute("layout")) {
      AddComponent(*layout, element, nodeIndex, components);
    }
    for (Element& child : children) {
      AddChild(std::move(child), element, nodeIndex, components);
    }
    if (element.name != "Node") {
      AddComponent(element.name, element, nodeIndex, components);
    }
    result.components.insert(result.components.end(), components.begin(), components.end());
  }

  /// Adds the child of an element: as an attachment, as a node of its own, or as data for the element's component.
  void AddChild(Element&& child, Element& parent, std::size_t parentIndex,
                std::vector<Template::ComponentEntry>& parentComponents) {
    const ComponentClass* type = templates.FindClass(child.name);
    if (type && type->isAttached) {
      RegisterId(child, parentIndex);
      ApplyAttributes(child);
      parentComponents.push_back({type, &result.elements.emplace_back(std::move(child)), parentIndex});
    } else if (type || child.name == "Node" || child.name == "Use") {
      AddElement(std::move(child), parentIndex);
    } else {
      parent.children.push_back(std::move(child));
    }
  }

  void AddComponent(const std::string& type, const Element& element, std::size_t nodeIndex,
                    std::vector<Template::ComponentEntry>& components) const {
    if (const ComponentClass* componentClass = templates.FindClass(type)) {
      components.push_back({componentClass, &element, nodeIndex});
    } else {
      element.Report("unknown class " + type);
    }
  }

  /// If the root does not have the required class, reports an error and corrects the class.
  void RequireRootClass(Element& root) const {
    const ComponentClass* required = result.requiredRootClass;
    bool mustBeRoot = required && !required->isAttached;  // an attachment is an element inside the root
    if (mustBeRoot && root.name != required->name) {
      root.Report("the root must be a " + std::string(required->name));
      root.name = required->name;
    }
  }

  void ApplyAttributes(Element& element) const {
    result.theme->ApplyStyle(element);
    element.MoveAttributesToDescendants();
  }

  /// Returns the root of the file that a <Use> element refers to, with the attributes and children of `use` added.
  Element ExpandUse(const Element& use) {
    constexpr std::size_t MaxFileCount = 1000;  // only endless recursion needs more
    const std::string* name = use.ReadAttribute("template");
    std::optional<Element> root;
    if (!name) {
      use.Report("the attribute template is missing");
    } else if (result.files.size() > MaxFileCount) {
      use.Report("the template uses itself");
    } else {
      TryOrReport(use, [&] { root = templates.Load(result.files.emplace_back(*name)); });
    }
    if (!root) {
      result.isComplete = false;
      return {.name = "Node", .children = use.children, .file = use.file, .errors = use.errors};
    }
    for (const Element::Attribute& attribute : use.attributes) {
      bool isForRoot = attribute.name != "template" && attribute.name != "id";  // the root keeps the id of its own file
      if (isForRoot) {
        root->SetAttribute(attribute.name, attribute.value);
      }
    }
    if (!root->ReplaceContentTag(use.children)) {
      root->children.insert(root->children.end(), use.children.begin(), use.children.end());
    }
    root->errors = use.errors;
    return *std::move(root);
  }

  /// Returns the id of an element, or the name of its template or class if it has no id.
  static std::string NameOf(const Element& element) {
    if (const std::string* id = element.ReadAttribute("id")) {
      return *id;
    }
    const std::string* usedTemplate = element.name == "Use" ? element.ReadAttribute("template") : nullptr;
    return usedTemplate ? *usedTemplate : element.name;
  }

  static void RegisterId(const Element& element, std::size_t nodeIndex) {
    const std::string* id = element.ReadAttribute("id");
    if (id && !element.file->ids.emplace(*id, nodeIndex).second) {
      element.Report("another element has this id");
    }
  }
};

Templates::Templates(std::vector<std::filesystem::path> folders) : _folders(std::move(folders)) {
  RegisterComponents<Animator, Body, Box, Column, LottiePicture, Grid, OffscreenLayer, Particles, Picture, Piece, Row,
                     Space, Text>();
}

std::shared_ptr<const Template> Templates::Get(const std::string& name, const ComponentClass* requiredRootClass) {
  std::shared_ptr<const Template>& cached = _templates[name];
  // RequireRootClass may have changed the root, so a template that was loaded for another class cannot be used.
  bool hasRequiredClass = cached && (!requiredRootClass || cached->requiredRootClass == requiredRootClass);
  if (hasRequiredClass) {
    return cached;
  }
  if (!_isThemeCurrent) {
    LoadTheme();
  }
  auto newTemplate =
      std::make_shared<Template>(Template{.name = name, .requiredRootClass = requiredRootClass, .theme = _theme});
  // Load the file as if another file contained a <Use> element for it.
  TemplateFile& virtualFile = newTemplate->files.emplace_back(name);
  Element useElement{.name = "Use", .attributes = {{"template", name}}, .file = &virtualFile};
  constexpr std::size_t NoParent = 0;  // ignored for the root
  Builder{*this, *newTemplate}.AddElement(std::move(useElement), NoParent);
  cached = std::move(newTemplate);
  return cached;
}

/// If the file is incomplete, for example because it is still being written, keeps the previous theme.
void Templates::LoadTheme() {
  TemplateFile file{"Theme"};
  const Element theme{.name = "Theme", .file = &file};
  TryOrReport(theme, [&] { _theme = std::make_shared<Theme>(Load(file)); });
  _isThemeCurrent = true;
}

const ComponentClass* Templates::FindClass(std::string_view name) const {
  auto found = _classes.find(name);
  return found == _classes.end() ? nullptr : found->second;
}

Element Templates::Load(TemplateFile& file) {
  std::string name = ToPascalCase(file.name);
  auto found = _paths.find(name);
  if (found == _paths.end() || !std::filesystem::exists(found->second)) {  // the file may be new, or have been moved
    FindPaths();
    found = _paths.find(name);
  }
  if (found == _paths.end()) {
    throw std::invalid_argument("unknown template " + file.name);
  }
  const std::filesystem::path& path = found->second;
  std::error_code ignored;
  _modificationTimes[path] = std::filesystem::last_write_time(path, ignored);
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
        auto [existing, isNew] = _paths.emplace(ToPascalCase(entry.path().stem()), entry.path());
        if (!isNew) {
          core::LogError("{0} has the same name as {1}", entry.path().string(), existing->second.string());
        }
      }
    }
  }
}

void Templates::ClearCache() {
  _templates.clear();
  _isThemeCurrent = false;
  _modificationTimes.clear();  // Load notices if a path has become invalid
}

}  // namespace scene
