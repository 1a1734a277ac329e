#include "screens_controller.h"

#include "popup_base.h"
#include "ui/widgets/floating_menu.h"

namespace client {

namespace {

/// None if the class is not registered, which is a fault of whoever asks for it.
const ViewTemplate* FindTemplate(Scope& scope, const ViewClass& view) {
  const ViewTemplate* found = view.find(scope);
  if (!found) {
    LogError("There is no template for {0}", view.name);
  }
  return found;
}

}  // namespace

template <class Base>
Base* MakeView(Scope& scope, const ViewClass& view, Node& parent) {
  const ViewTemplate* source = FindTemplate(scope, view);
  if (!source) {
    return nullptr;
  }
  try {
    Node& root = MakeNode(scope, source->name, parent, &source->root);
    if (auto* made = root.Find<Base>()) {
      return made;
    }
    root.Destroy();
    LogError("{0} is the template of something else", source->name);
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
  }
  return nullptr;
}

template ScreenBase* MakeView<ScreenBase>(Scope& scope, const ViewClass& view, Node& parent);
template PopupBase* MakeView<PopupBase>(Scope& scope, const ViewClass& view, Node& parent);

/// Those that have not ended with their scope.
std::vector<ScreenBase*> ScreensController::Screens() {
  std::erase_if(_screens, [](const Ref<ScreenBase>& screen) { return !screen; });
  std::vector<ScreenBase*> screens;
  for (const Ref<ScreenBase>& screen : _screens) {
    screens.push_back(screen.Get());
  }
  return screens;
}

void* ScreensController::Find(const std::vector<ScreenBase*>& screens, const ViewTemplate& view) {
  for (const ScreenBase* screen : screens) {
    if (void* found = view.find(screen->GetNode())) {
      return found;
    }
  }
  return nullptr;
}

void* ScreensController::GetScreen(Scope& scope, const ViewClass& view) {
  const ViewTemplate* source = FindTemplate(scope, view);
  return source ? Find(Screens(), *source) : nullptr;
}

void* ScreensController::PushScreen(Scope& scope, const ViewClass& view, const PushOptions& options) {
  LogInfo("Push screen: {0}", view.name);
  const ViewTemplate* source = view.find(scope);
  if (void* open = source && options.once ? Find(Screens(), *source) : nullptr) {
    return open;
  }
  if (Control* focused = _keyboard->Focused(); options.activate && focused && focused->TakesText()) {
    _keyboard->Hide();  // lest somebody writes in what is covered
  }
  auto* screen = MakeView<ScreenBase>(scope, view, GetScreenLayer(ScreenLayer::WorldSpace));
  if (!screen) {
    return nullptr;
  }
  void* result = source->find(*screen);
  _screens.emplace_back(screen);
  screen->OnPush();
  screen->GetNode().SetParent(options.parent ? *options.parent : GetScreenLayer(screen->Layer()));
  if (options.activate) {
    screen->OnActivate();
  }
  ScreenOpened.Raise(screen);
  return result;
}

void* ScreensController::ShowExclusive(Scope& scope, const ViewClass& view) {
  const ViewTemplate* source = view.find(scope);
  for (ScreenBase* screen : Screens()) {
    if (!source || !source->find(*screen)) {
      RemoveFromStack(*screen);
    }
  }
  return PushScreen(scope, view, {});
}

bool ScreensController::PopScreen(Scope& scope, const ViewClass& view) {
  LogInfo("Pull screen: {0}", view.name);
  const ViewTemplate* source = FindTemplate(scope, view);
  for (ScreenBase* screen : Screens() | std::views::reverse) {
    if (source && source->find(*screen)) {
      RemoveFromStack(*screen);
      return true;
    }
  }
  return false;
}

void ScreensController::RemoveFromStack(ScreenBase& screen) {
  LogInfo("Remove screen: {0}", screen.ClassName());
  if (std::erase_if(_screens, [&](const Ref<ScreenBase>& other) { return other.Get() == &screen; }) > 0) {
    screen.OnDeactivate();
    screen.OnRemove();
  }
}

void ScreensController::CloseDialogs(bool isSudden) {
  for (const Ref<ScreenBase>& screen : std::vector(_screens) | std::views::reverse) {
    if (screen && screen->Layer() > ScreenLayer::GameScreenHeader && screen->CanClose()) {
      isSudden ? screen->CloseSuddenly() : screen->Close();
    }
  }
}

SafeArea& ScreensController::SharedSafeArea() {
  if (!_safeArea) {
    _safeArea = MakeNode(_scope, "SafeArea", RootOf(_scope)).Find<SafeArea>();
  }
  return *_safeArea;
}

Node& ScreensController::GetScreenLayer(ScreenLayer layer) {
  Node*& root = _layers[layer];
  if (!root) {
    root = &MakeNode(_scope, "Layer", SharedSafeArea());
    for (std::size_t index = 0; const auto& [other, node] : _layers) {
      node->SetIndex(index++);
    }
  }
  return *root;
}

void ScreensController::HandleBackButton() {
  for (const auto& [layer, root] : _layers | std::views::reverse) {
    if (layer == ScreenLayer::WorldSpace) {
      continue;
    }
    for (const Node* child : std::vector(root->Children()) | std::views::reverse) {
      auto* view = child->IsActive() ? child->Find<ViewBase>() : nullptr;
      if (view && !view->IsLeaving() &&
          (CloseMenus(*view) || view->HandleBackButton() == HandleBackButtonResult::Block)) {
        LogInfo("Handle back button: {0}", view->ClassName());
        return;
      }
    }
  }
  LogInfo("Handle back button: nothing to handle");
}

}  // namespace client
