#pragma once

#include "client.h"
#include "collections_data.h"
#include "ui/widgets/lottie_player_quarn.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class CollectionsService;
class ICollectionsLoader;

/// Shows an image from the collections, and unloads it while the component is hidden.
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

class SmileDisplayer : public CollectionPicture {
 public:
  /// Shows nothing if the id is empty or unknown.
  void SetSmile(const std::string& smileId);

 private:
  Inject<CollectionsService> _collections;
};

class CollectionGroupDisplayer : public CollectionPicture {
 public:
  void SetGroup(const CollectionsItemsGroup& group) { SetUrl(group.ImageUrl); }
};

/// Plays the animation of an emoji. The template must contain a LottiePlayerQuarn.
class SmileAnimationDisplayer : public Component {
 public:
  /// Loads an animation, and returns true when it is ready to play. Cancels an earlier call that is still loading.
  Task<bool> SetAnimation(std::string smileId);
  void Clear();

  LottiePlayerQuarn& AnimationPlayer() const { return *_animationPlayer; }

  void OnDisable() override { Clear(); }
  void OnDestroy() override { _cancellation.Cancel(); }

 private:
  Task<bool> Load(std::string smileId);

  Inject<CollectionsService> _collections;
  Inject<ICollectionsLoader> _loader;
  LottiePlayerQuarn* const _animationPlayer = GetNode().FindInTree<LottiePlayerQuarn>();
  CancellationSource _cancellation;
};

}  // namespace client
