#pragma once

#include "offer_popup.h"
#include "players/badge/avatar_component.h"
#include "ui/widgets/currency_widgets.h"
#include "util/operation_result.h"

namespace client {

class AvatarService;
class PlayerProfileService;
class SocialServerMethods;

/// Rewards players for choosing an avatar and a name. Both can be changed in the popup.
class NameAndAvatarOfferPopup : public FramedOfferPopup<data::NameAndAvatarOfferResponse> {
 public:
  NameAndAvatarOfferPopup();

  void OnActivate() override;

 private:
  /// Something that the player has to do for the reward.
  struct Requirement {
    Child<Button> button;
    Animator* animator = button->GetNode().Find<Animator>();
    bool isDone = false;

    void Update(bool isDoneNow);
  };

  bool TryShowOffer() override;
  void SetInteractable(bool isInteractable) override;
  // Also reports the rejection if there is nothing to claim yet, so that the offer does not reappear on the same day.
  bool ShouldReportRejection() const override { return true; }
  void ShowPlayer();
  void OnProfileUpdated();
  Task<> Refresh();
  Task<data::NameAndAvatarOfferResponse> LoadOffer();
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
