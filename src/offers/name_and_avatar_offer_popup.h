#pragma once

#include "offer_popup.h"
#include "players/badge/avatar_component.h"
#include "ui/widgets/currency_widgets.h"
#include "util/operation_result.h"

namespace client {

class AvatarService;
class PlayerProfileService;
class SocialServerMethods;

/// A reward for who has a picture and a name of their own. Both can be chosen from here.
class NameAndAvatarOfferPopup : public FramedOfferPopup<data::NameAndAvatarOfferResponse> {
 public:
  NameAndAvatarOfferPopup();

  void OnActivate() override;

 private:
  /// Something that the player has to do.
  struct Deed {
    Child<Button> button;
    Animator* animator = button->GetNode().Find<Animator>();
    bool isDone = false;

    void Show(bool isDoneNow);
  };

  bool Present() override;
  void SetInteractable(bool isInteractable) override;
  bool IsRejectionTold() const override { return true; }  // who has not done it yet is not asked again on this day
  void ShowPlayer();
  void OnProfileUpdated();
  Task<> Refresh();
  Task<> ChangeAvatar();
  Task<OperationResult> ChooseAvatar();
  bool IsAllDone() const { return _avatarDeed.isDone && _nameDeed.isDone; }

  Inject<AvatarService> _avatars;
  Inject<PlayerProfileService> _profile;
  Inject<SocialServerMethods> _profiles;
  Child<CurrencyContainer> _currency{"currency"};
  Child<AvatarComponent> _avatar{"avatar"};
  Child<Text> _name{"name"};
  Deed _avatarDeed{.button{"changeAvatar"}};
  Deed _nameDeed{.button{"changeName"}};
  std::pair<std::string, std::string> _shown;  // name and face
};

}  // namespace client
