/*
 * Keeps a list of open screens in opening order, held by weak references, and one node per layer
 * inside a shared safe area. PushScreen builds a view from its template, adds it to the list,
 * moves it to its layer and activates it. PopScreen and ShowExclusive close screens through
 * RemoveFromStack, which erases the entry before it runs the closing hooks. The back button walks
 * the layer nodes instead of the list, so that it reaches popups too.
 */
#include "screens_controller.h"

#include "popup_base.h"
#include "ui/widgets/floating_menu.h"

namespace client {

namespace {

/// Returns the template of a view. If none is registered, logs an error and returns null.
const ViewTemplate* FindTemplateOrLog(Scope& scope, const ViewClass& view) {
  const ViewTemplate* found = view.findTemplate(scope);
  if (!found) {
    LogError("No template is registered for {0}", view.name);
  }
  return found;
}

/// Closes the open menus of a view. If there are none, passes the back button to the view. Returns true if the button
/// was handled.
bool TryHandleBackButton(ViewBase& view) {
  if (view.IsClosing()) {
    return false;
  }
  return CloseMenus(view) || view.HandleBackButton() == HandleBackButtonResult::Block;
}

}  // namespace

template <class Base>
Base* MakeView(Scope& scope, const ViewClass& view, Node& parent) {
  const ViewTemplate* viewTemplate = FindTemplateOrLog(scope, view);
  if (!viewTemplate) {
    return nullptr;
  }
  // Turns an exception thrown while the view is built into null, so that callers have one result
  // to check for a missing template, a wrong class and a failed construction.
  try {
    Node& root = MakeNode(scope, viewTemplate->name, parent, &viewTemplate->rootClass);
    if (auto* instance = root.Find<Base>()) {
      return instance;
    }
    // The nodes already hang below the parent, so they must go, or a view that nobody owns would
    // stay in the layer.
    root.Destroy();
    LogError("The template {0} belongs to another class", viewTemplate->name);
  } catch (const std::exception&) {
    LogException(std::current_exception());
  }
  return nullptr;
}

// The body of MakeView is visible only here, so other files can link only to the instantiations
// listed. A new base class needs its own line.
template ScreenBase* MakeView<ScreenBase>(Scope& scope, const ViewClass& view, Node& parent);
template PopupBase* MakeView<PopupBase>(Scope& scope, const ViewClass& view, Node& parent);

/// Returns all open screens. Forgets those that were destroyed with their scope.
std::vector<ScreenBase*> ScreensController::Screens() {
  std::erase_if(_screens, [](const WeakRef<ScreenBase>& screen) { return !screen; });
  std::vector<ScreenBase*> screens;
  for (const WeakRef<ScreenBase>& screen : _screens) {
    screens.push_back(screen.Get());
  }
  return screens;
}

void* ScreensController::Find(const std::vector<ScreenBase*>& screens, const ViewTemplate& view) {
  for (const ScreenBase* screen : screens) {
    if (void* found = view.findView(screen->GetNode())) {
      return found;
    }
  }
  return nullptr;
}

void* ScreensController::GetScreen(Scope& scope, const ViewClass& view) {
  const ViewTemplate* viewTemplate = FindTemplateOrLog(scope, view);
  return viewTemplate ? Find(Screens(), *viewTemplate) : nullptr;
}

void* ScreensController::PushScreen(Scope& scope, const ViewClass& view, const ScreenOptions& options) {
  LogInfo("Push screen: {0}", view.name);
  const ViewTemplate* viewTemplate = FindTemplateOrLog(scope, view);
  if (!viewTemplate) {
    return nullptr;
  }
  void* existing = options.once ? Find(Screens(), *viewTemplate) : nullptr;
  // A screen that is already open is returned as it is: no hook runs, and ScreenOpened is not
  // raised.
  if (existing) {
    return existing;
  }
  const Control* focused = _keyboard->FocusedControl();
  if (options.activate && focused && focused->AcceptsText()) {
    _keyboard->Hide();  // so that the player can't type into a covered text field
  }
  // Create the screen in the lowest layer, because only its template says which one it belongs to.
  auto* screen = MakeView<ScreenBase>(scope, view, GetScreenLayer(ScreenLayer::WorldSpace));
  if (!screen) {
    return nullptr;
  }
  void* result = viewTemplate->findView(*screen);
  // Listed before the hooks run, because RemoveFromStack ignores a screen that is not in the list,
  // and a hook may call Close.
  _screens.emplace_back(screen);
  screen->OnPush();
  // OnPush still runs in the lowest layer. The move comes before OnActivate, so that the opening
  // animation starts in the final place.
  screen->GetNode().SetParent(options.parent ? *options.parent : GetScreenLayer(screen->Layer()));
  if (options.activate) {
    screen->OnActivate();
  }
  ScreenOpened.Raise(screen);
  return result;
}

void* ScreensController::ShowExclusive(Scope& scope, const ViewClass& view) {
  const ViewTemplate* viewTemplate = view.findTemplate(scope);
  // Screens returns a separate vector, so RemoveFromStack can erase from _screens during this
  // loop.
  for (ScreenBase* screen : Screens()) {
    bool isRequestedScreen = viewTemplate && viewTemplate->findView(*screen);
    if (!isRequestedScreen) {
      RemoveFromStack(*screen);
    }
  }
  return PushScreen(scope, view, {.once = true});
}

bool ScreensController::PopScreen(Scope& scope, const ViewClass& view) {
  LogInfo("Pull screen: {0}", view.name);
  const ViewTemplate* viewTemplate = FindTemplateOrLog(scope, view);
  if (!viewTemplate) {
    return false;
  }
  // The newest screen comes first: if the same view is open twice, only the one opened last is
  // closed.
  for (ScreenBase* screen : Screens() | std::views::reverse) {
    bool isRequestedScreen = viewTemplate->findView(*screen);
    if (isRequestedScreen) {
      RemoveFromStack(*screen);
      return true;
    }
  }
  return false;
}

void ScreensController::RemoveFromStack(ScreenBase& screen) {
  LogInfo("Remove screen: {0}", screen.ClassName());
  auto erasedCount = std::erase_if(_screens, [&](const WeakRef<ScreenBase>& other) { return other.Get() == &screen; });
  // A repeated call for the same screen, such as Close from within OnDeactivate, erases nothing,
  // so the hooks do not run twice.
  if (erasedCount > 0) {
    screen.OnDeactivate();
    screen.OnRemove();
  }
}

void ScreensController::CloseDialogs(bool shouldBlockTaps) {
  // Works on a copy, because Close erases from _screens. The references stay weak, so a screen
  // destroyed by an earlier step is skipped.
  for (const WeakRef<ScreenBase>& screen : std::vector(_screens) | std::views::reverse) {
    bool isInFrontOfTable = screen && screen->Layer() > ScreenLayer::GameScreenHeader;
    if (!isInFrontOfTable || !screen->CanClose()) {
      continue;
    }
    if (shouldBlockTaps) {
      screen->CloseAndBlockTaps();
    } else {
      screen->Close();
    }
  }
}

SafeArea& ScreensController::SharedSafeArea() {
  if (!_safeArea) {
    _safeArea = MakeNode(_scope, "SafeArea", GetStageRoot(_scope)).Find<SafeArea>();
  }
  return *_safeArea;
}

Node& ScreensController::GetScreenLayer(ScreenLayer layer) {
  Node*& layerRoot = _layers[layer];
  if (!layerRoot) {
    layerRoot = &MakeNode(_scope, "Layer", SharedSafeArea());
    // Renumbers all layers, since a new one may belong below existing ones: if Popup is alone at
    // index 0 and WorldSpace is added, WorldSpace takes 0 and Popup moves to 1.
    std::size_t index = 0;
    for (Node* root : _layers | std::views::values) {  // from the lowest layer to the highest
      root->SetIndex(index);
      ++index;
    }
  }
  return *layerRoot;
}

void ScreensController::HandleBackButton() {
  for (const auto& [layer, root] : _layers | std::views::reverse) {
    if (layer == ScreenLayer::WorldSpace) {
      continue;  // the game table has nothing to close
    }
    // Later children are in front, hence the reverse order. The copy keeps the iteration valid if
    // a handler adds or removes children and then lets the button through.
    for (const Node* child : std::vector(root->Children()) | std::views::reverse) {
      auto* view = child->IsActive() ? child->Find<ViewBase>() : nullptr;
      if (view && TryHandleBackButton(*view)) {
        LogInfo("Handle back button: {0}", view->ClassName());
        return;
      }
    }
  }
  LogInfo("Handle back button: nothing to handle");
}

}  // namespace client
