#include "view_base.h"

#include "popup_shield.h"
#include "ui/widgets/dialog_frame.h"
#include "ui/widgets/floating_menu.h"

namespace client {

namespace {

constexpr std::string_view ShowFlag = "IsShow";

/// Returns true for views that cover much of the screen and block touches. Toasts are too small for this, and flying
/// coins let touches through.
bool IsLargeView(const Node* node) {
  bool isLarge = node->Size(Height) > node->GetStage().Root().Size(Height) / 2;
  return isLarge && node->IsActive() && node->IsTouchable() && node->Find<ViewBase>();
}

bool IsOrContainsLargeView(const Node* node) {
  return IsLargeView(node) || std::ranges::any_of(node->Children(), IsLargeView);
}

}  // namespace

bool IsCovered(const Node& node) {
  const Node* current = &node;
  while (const Node* parent = current->Parent()) {
    const auto& siblings = parent->Children();
    auto firstInFront = std::ranges::find(siblings, current) + 1;
    if (std::any_of(firstInFront, siblings.end(), IsOrContainsLargeView)) {
      return true;
    }
    current = parent;
  }
  return false;
}

ViewBase::ViewBase(ScreenLayer layer, float fadeSeconds)
    : _layer("layer", layer), _fadeSeconds("fadeSeconds", fadeSeconds) {
  OptionalChild<Button> closeButton("close");
  OptionalChild<Button> background("background");
  if (_frame) {
    _viewCloseButton = &_frame->CloseButton();
    _background = &_frame->Background();
  } else {
    _viewCloseButton = closeButton ? &*closeButton : nullptr;
    _background = background ? &*background : nullptr;
  }
  if (_viewCloseButton) {
    _viewCloseButton->Clicked.Add(this, [this] { Close(); });
  }
  if (_background) {
    _background->Clicked.Add(this, [this] {
      if (_closesOnBackgroundClick && CanClose()) {
        Close();
      }
    });
  }
}

bool ViewBase::CanClose() const {
  if (_viewCloseButton) {
    return _viewCloseButton->GetNode().IsActive() && _viewCloseButton->IsInteractable();
  }
  return _background && _closesOnBackgroundClick;
}

void ViewBase::CloseAndBlockTaps() {
  if (GetNode().IsShown() && !_isClosing) {
    BlockTapsBelow();
  }
  Close();
}

void ViewBase::BlockTapsBelow() {
  Node& parent = *GetNode().Parent();
  // The shield that blocks the taps may outlive this view, so create it in the parent's scope.
  Node& shield = scene::Make<PopupShield>(*parent.GetScope(), parent).GetNode();
  shield.SetPlacement(GetNode().GetPlacement());
  shield.SetIndex(GetNode().Index());
}

HandleBackButtonResult ViewBase::HandleBackButton() {
  if (CanClose()) {
    Close();
  }
  return HandleBackButtonResult::Block;
}

bool ViewBase::HasShowFlag() const { return _animator && _animator->Has(ShowFlag); }

void ViewBase::AnimateIn() {
  if (_frame) {
    return;  // the frame shows itself
  }
  if (HasShowFlag()) {
    Start(SetShowFlagInNextFrame());
  } else if (_fadeSeconds > 0) {
    GetNode().SetOpacity(0);
    Play(Fade(*this, 1, _fadeSeconds));
  }
}

/// Starts the opening animation in the next frame, because the view is not visible before that.
Task<> ViewBase::SetShowFlagInNextFrame() {
  co_await NextFrame();
  if (!_isClosing) {
    _animator->Set(ShowFlag, true);
  }
}

void ViewBase::BeginClosing() {
  if (_isClosing) {
    return;
  }
  _isClosing = true;
  GetNode().SetTouchable(false);
  CloseMenus(*this);
  Start(HideAndDestroy());
}

Task<> ViewBase::HideAndDestroy() {
  if (GetNode().IsShown()) {
    try {
      co_await Hide();
    } catch (const OperationCancelled&) {
      LogInfo("{0} closes without its animation", ClassName());  // another animation has taken over the view
    }
  }
  Destroy();
}

Motion ViewBase::Hide() {
  if (_frame) {
    return _frame->Hide();
  }
  if (HasShowFlag()) {
    return _animator->Set(ShowFlag, false);
  }
  return _fadeSeconds > 0 ? Play(Fade(*this, 0, _fadeSeconds)) : Motion();
}

/// Has its own list of names, because the general function for enumerations only finds enumerators below
/// MaxEnumeratorCount, and most layers have higher values.
void Parse(Words& words, ScreenLayer& layer) {
  using enum ScreenLayer;
  constexpr std::pair<std::string_view, ScreenLayer> Names[] = {
      {"WorldSpace", WorldSpace},
      {"Lobby", Lobby},
      {"Preloader", Preloader},
      {"GameScreen", GameScreen},
      {"RaiseBetDialog", RaiseBetDialog},
      {"GameScreenHeader", GameScreenHeader},
      {"ProfileDialog", ProfileDialog},
      {"GameScreenPopup", GameScreenPopup},
      {"Popup", Popup},
      {"WaitingScreen", WaitingScreen},
      {"ConnectionLost", ConnectionLost},
      {"Reels", Reels},
      {"Overlay", Overlay},
  };
  std::string_view word = words.Next();
  auto found = std::ranges::find(Names, word, &std::pair<std::string_view, ScreenLayer>::first);
  if (found == std::end(Names)) {
    throw std::invalid_argument("unknown layer " + std::string(word));
  }
  layer = found->second;
}

}  // namespace client
