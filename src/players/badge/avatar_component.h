#pragma once

#include "client.h"
#include "decor_displayer.h"
#include "engine/draw/fonts.h"
#include "services/pictures/iavatars_loader.h"

namespace client {

/// A player's avatar: their photo, or an animal on a coloured background.
class AvatarComponent : public Component {
 public:
  /// Chooses the animal and the background based on the player's id.
  void SetOwner(std::int64_t playerId);

  /// If `isUrlFull` is true, `url` is the complete URL of the photo. Otherwise, it is only the part that all sizes of
  /// the photo have in common.
  void SetAvatar(const std::string& url, const std::string& hatId = "", bool isUrlFull = false);

  /// Shows the hat, even if `withHat` is false. When the catalogue of hats changes, the hat is updated without this.
  void UpdateHat();

  /// Clears everything except the background, for example while the player is still unknown.
  void ClearAvatar();

  const std::string& HatId() const { return _hatId; }

 private:
  Task<> Load(bool isUrlFull);
  Task<> ShowPlaceholderIfSlow(std::string url);
  void SetPlaceholderVisible(bool isVisible);

  Inject<IAvatarsLoader> _loader;
  Inject<draw::Fonts> _pictures;
  Child<Box> _background{"background"};
  Child<Picture> _animal{"animal"};
  Child<RemotePicture> _picture{"picture"};
  OptionalChild<DecorDisplayer> _decorDisplayer{"hat"};
  Setting<std::vector<draw::Fill>> _backgrounds{"backgrounds"};
  Setting<std::vector<std::string>> _animals{"animals"};
  Setting<AvatarSize> _size{"size"};
  Setting<bool> _withHat{"withHat"};
  std::optional<std::size_t> _ownerHash;  // hash of the player's id
  std::string _url;                       // of the photo that is shown or being loaded
  std::string _hatId;
};

}  // namespace client
