/*
 * Connects the button of the suggestion to the popup that completes the tutorial.
 */
#include "tutorial_enter_suggest_popup.h"

#include "engine/ui/controls.h"
#include "tutorial_enter_popup.h"

namespace client {

TutorialEnterSuggestPopup::TutorialEnterSuggestPopup() {
  Child<Button>("enter")->Clicked.Add(this, [this] { _uiController->EnqueuePopup<TutorialEnterPopup>(); });
}

}  // namespace client
