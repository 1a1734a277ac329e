#pragma once

#include "client.h"
#include "engine/json/record.h"
#include "engine/scene/film.h"

namespace client {

/// The named parts of a Lottie animation, in frames.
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

/// Plays a Lottie animation in either game, or the marker of it that its template names, once or in a loop.
///
///   <LottiePlayerQuarn id="player" resolution="250" stateName="idle" autoPlay="true" loop="true"/>
///
/// When it is hidden it forgets the animation, so that this has to be set again.
class LottiePlayerQuarn : public Film {
 public:
  /// Ends when the first frame is to be seen, and tells whether there is one. One may play it at once: that begins
  /// then.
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
  void FindState(const std::string& json);

  Setting<std::string> _stateName{"stateName"};
  Setting<bool> _autoPlay{"autoPlay"};
  Setting<bool> _loop{"loop"};
  LottieMarkers::State _currentState;  // without a name if all is played
  bool _isPlaying = false;
  float _frame = 0;
};

}  // namespace client
