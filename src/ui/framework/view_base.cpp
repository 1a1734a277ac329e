#include "view_base.h"

#include "popup_shield.h"
#include "ui/widgets/dialog_frame.h"
#include "ui/widgets/floating_menu.h"

namespace client {

namespace {

constexpr std::string_view IsShow = "IsShow";

}  // namespace

ViewBase::ViewBase(ScreenLayer layer, float fade) : _layer("layer", layer), _fade("fade", fade) {
  OptionalChild<Button> close("close");
  OptionalChild<Button> background("background");
  _close = _frame ? &_frame->CloseButton() : close ? &*close : nullptr;
  _background = _frame ? &_frame->Background() : background ? &*background : nullptr;
  if (_close) {
    _close->Clicked.Add(this, [this] { Close(); });
  }
  if (_background) {
    _background->Clicked.Add(this, [this] {
      if (_closesByBackground && (!_close || CanClose())) {
        Close();
      }
    });
  }
}

bool ViewBase::CanClose() const {
  return _close ? _close->GetNode().IsActive() && _close->IsInteractable() : _background && _closesByBackground;
}

void ViewBase::CloseSuddenly() {
  if (GetNode().IsShown() && !_isLeaving) {
    ShieldPlace();
  }
  Close();
}

void ViewBase::ShieldPlace() {
  Node& around = *GetNode().Parent();
  Node& shield = scene::Make<PopupShield>(*around.Home(), around).GetNode();  // which may outlive the view
  shield.SetPlacement(GetNode().GetPlacement());
  shield.SetIndex(GetNode().Index());
}

HandleBackButtonResult ViewBase::HandleBackButton() {
  if (CanClose()) {
    Close();
  }
  return HandleBackButtonResult::Block;
}

bool ViewBase::HasFlag() const { return _animator && _animator->Has(IsShow); }

void ViewBase::Come() {
  if (HasFlag()) {
    Start(SetFlagSoon());
  } else if (!_frame && _fade > 0) {
    GetNode().SetOpacity(0);
    Play(Fade(*this, 1, _fade));
  }
}

/// With the next frame, from which on one can see it move.
Task<> ViewBase::SetFlagSoon() {
  co_await NextFrame();
  if (!_isLeaving) {
    _animator->Set(IsShow, true);
  }
}

void ViewBase::Leave() {
  if (!std::exchange(_isLeaving, true)) {
    GetNode().SetTouched(false);
    CloseMenus(*this);
    Start(HideAndEnd());
  }
}

Task<> ViewBase::HideAndEnd() {
  if (GetNode().IsShown()) {
    try {
      co_await Hide();
    } catch (const OperationCancelled&) {
      LogInfo("{0} goes at once", ClassName());  // something else moves it
    }
  }
  Destroy();
}

Motion ViewBase::Hide() {
  if (_frame) {
    return _frame->Hide();
  }
  return HasFlag() ? _animator->Set(IsShow, false) : _fade > 0 ? Play(Fade(*this, 0, _fade)) : Motion();
}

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
    throw std::invalid_argument("there is no layer " + std::string(word));
  }
  layer = found->second;
}

}  // namespace client
