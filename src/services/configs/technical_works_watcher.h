#pragma once

#include "client.h"
#include "data/technical_works.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"

namespace client {

class IGameRoomActions;
class IUIController;
class SocialSocketActions;
class TechnicalWorksMethods;

/// Knows whether the service is being worked on, and shows that to a player who is not at a table.
class TechnicalWorksWatcher : public Service {
 public:
  void OnStart() override;

  Event<> TechnicalWorksStarted;
  Event<> TechnicalWorksEnded;

  /// None while nobody works.
  const std::optional<data::TechnicalWorksDataResponse>& TechnicalWorks() const { return _works; }

  /// Asks the server, and tells whether somebody works.
  Task<bool> WaitForTechnicalWorks();

  /// Is done when nobody works any more.
  Task<> Completion();

 private:
  static constexpr double SecondsBetweenQuestions = 5;

  Task<> Update();
  void OnUpdate(const data::TechnicalWorksStatusData& status);
  Task<> WaitUntilTechnicalWorksEnd();

  Inject<TechnicalWorksMethods> _server;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<IUIController> _uiController;
  InjectIfAny<IGameRoomActions> _gameRoomActions;
  std::optional<data::TechnicalWorksDataResponse> _works;
  AtomicBool _isWaiting;
};

}  // namespace client
