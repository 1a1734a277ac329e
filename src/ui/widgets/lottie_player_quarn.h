#pragma once

#include "client.h"
#include "engine/json/record.h"
#include "engine/scene/lottie_picture.h"

namespace client {

/// The named parts of a Lottie animation. Their start and duration are measured in frames.
struct LottieMarkers {
  struct State {
    std::string Name;
    float Start = 0;
    float Duration = 0;

    JSON(Named("cm", Name), Named("tm", Start), Named("dr", Duration))
  };

  std::vector<State> Markers;

  JSON(Named("markers", Markers))
};

/// Plays a Lottie animation once or in a loop. If `stateName` is set, plays only the part with this marker.
///
///   <LottiePlayerQuarn id="player" resolution="250" stateName="idle" autoPlay="true" loop="true"/>
///
/// Hiding the player clears the animation. Call SetAnimation again before the next use.
class LottiePlayerQuarn : public LottiePicture {
 public:
  /// Loads an animation, and completes when its first frame is visible. Returns false if that never happens, for
  /// example because the JSON is invalid or the player is hidden. PlayAnimation can already be called during loading.
  /// The animation then starts as soon as it has loaded.
  Task<bool> SetAnimation(std::string json);

  void PlayAnimation();  // from the beginning
  void PlayFirstFrame();
  void Stop() { _isPlaying = false; }
  bool IsPlaying() const { return _isPlaying; }
  void SetLoop(bool isLooped) { _loop = isLooped; }

  Event<const std::string&> OnAnimationFinished;  // with the name of the marker, if one was played

  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 private:
  void SelectState(const std::string& json);

  Setting<std::string> _stateName{"stateName"};
  Setting<bool> _autoPlay{"autoPlay"};
  Setting<bool> _loop{"loop"};
  LottieMarkers::State _currentState;  // has no name if the whole animation is played
  bool _isPlaying = false;
  float _frame = 0;
};

}  // namespace client
