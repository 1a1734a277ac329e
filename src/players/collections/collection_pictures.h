#pragma once

#include "client.h"
#include "collections_data.h"
#include "ui/widgets/lottie_player_quarn.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class CollectionsService;
class ICollectionsLoader;

/// Shows a picture of the collections while it is to be seen, and lets go of it when it is not.
class CollectionPicture : public RemotePicture {
 public:
  void OnEnable() override { Load(); }
  void OnDisable() override { Clear(); }

 protected:
  void SetUrl(const std::string& url);

 private:
  void Load();

  Inject<ICollectionsLoader> _loader;
  std::string _url;
};

/// <SmileDisplayer id="smile"/>
class SmileDisplayer : public CollectionPicture {
 public:
  /// An empty id, and one that is unknown, shows nothing.
  void SetSmile(const std::string& smileId);

 private:
  Inject<CollectionsService> _collections;
};

class CollectionGroupDisplayer : public CollectionPicture {
 public:
  void SetGroup(const CollectionsItemsGroup& group) { SetUrl(group.ImageUrl); }
};

/// Plays the animation of a smile in the LottiePlayerQuarn inside.
class SmileAnimationDisplayer : public Component {
 public:
  /// Tells whether it can be played now. Whoever waits is cancelled when another one is asked for.
  Task<bool> SetAnimation(std::string smileId);
  void Clear();

  LottiePlayerQuarn& AnimationPlayer() const { return *_player; }

  void OnDisable() override { Clear(); }
  void OnDestroy() override { _end.Cancel(); }

 private:
  Task<bool> Load(std::string smileId);

  Inject<CollectionsService> _collections;
  Inject<ICollectionsLoader> _loader;
  LottiePlayerQuarn* const _player = GetNode().FindBelow<LottiePlayerQuarn>();
  CancellationSource _end;
};

}  // namespace client
