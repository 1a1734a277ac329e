#pragma once

#include "offer_popup.h"
#include "players/badge/avatar_component.h"
#include "ui/widgets/currency_widgets.h"
#include "util/operation_result.h"

namespace client {

class AvatarService;
class PlayerProfileService;
class SocialServerMethods;

/// The popup that offers a reward for choosing a name and an avatar. Players can do both in the popup.
class NameAndAvatarOfferPopup : public FramedOfferPopup<data::NameAndAvatarOfferResponse> {
 public:
  NameAndAvatarOfferPopup();

  void OnActivate() override;

 private:
  /// A task that the player has to complete for the reward: choosing a name, or choosing an avatar.
  struct Requirement {
    Child<Button> button;
    Animator* animator = button->GetNode().Find<Animator>();
    bool isDone = false;

    void Update(bool isDoneNow);
  };

  void ShowOffer() override;
  void SetInteractable(bool isInteractable) override;
  // Reports a rejection even if there is nothing to claim yet, so that the offer does not reappear on the same day.
  bool ShouldReportRejection() const override { return true; }
  void ShowPlayer();
  void OnProfileUpdated();
  Task<> Refresh();
  void ShowRequirementsLoading(bool isLoading);
  Task<> ChangeAvatar();
  Task<OperationResult> ChooseAvatar();
  bool AreRequirementsMet() const { return _avatarRequirement.isDone && _nameRequirement.isDone; }

  Inject<AvatarService> _avatars;
  Inject<PlayerProfileService> _profile;
  Inject<SocialServerMethods> _socialServer;
  Child<CurrencyContainer> _currency{"currency"};
  Child<AvatarComponent> _avatar{"avatar"};
  Child<Text> _name{"name"};
  Requirement _avatarRequirement{.button{"changeAvatar"}};
  Requirement _nameRequirement{.button{"changeName"}};
  std::pair<std::string, std::string> _shownNameAndAvatar;
};

}  // namespace client
