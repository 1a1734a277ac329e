#pragma once

#include "client.h"
#include "decor_displayer.h"
#include "engine/draw/fonts.h"
#include "services/pictures/iavatars_loader.h"

namespace client {

/// The face of a player. Who has no picture is an animal on a colour, always the same one.
class AvatarComponent : public Component {
 public:
  /// Whose face it is.
  void SetOwner(std::int64_t playerId);

  /// The address is the beginning that all sizes of a picture have in common, unless it is said to be a whole one.
  void SetAvatar(const std::string& url, const std::string& hatId = "", bool isUrlFull = false);

  /// Puts the same hat on again, as the collections have changed.
  void UpdateHat();

  /// Nobody's face.
  void ClearAvatar();

  const std::string& HatId() const { return _hatId; }

 private:
  Task<> Load(bool isUrlFull);
  Task<> StandIn(std::string url);
  void ShowAnimal(bool isShown);

  Inject<IAvatarsLoader> _loader;
  Inject<draw::Fonts> _pictures;
  Child<Box> _back{"back"};
  Child<Picture> _animal{"animal"};
  Child<RemotePicture> _picture{"picture"};
  OptionalChild<DecorDisplayer> _decorDisplayer{"hat"};
  Setting<std::vector<draw::Fill>> _backs{"backs"};
  Setting<std::vector<std::string>> _animals{"animals"};
  Setting<AvatarSize> _size{"size"};
  Setting<bool> _withHat{"withHat"};
  std::optional<std::size_t> _owner;  // a number that is always the same for the same player
  std::string _url;                   // of the picture that is shown or on its way
  std::string _hatId;
};

}  // namespace client
