#pragma once

#include "client.h"
#include "data/technical_works.h"
#include "engine/core/scope.h"
#include "util/refresher.h"

namespace client {

class IGameRoomActions;
class IUIController;
class SocialSocketActions;
class TechnicalWorksMethods;

/// Tracks whether the server is under maintenance. Shows the maintenance screen, but never during a game.
class TechnicalWorksWatcher : public Service {
 public:
  TechnicalWorksWatcher();

  void OnStart() override;

  Event<> TechnicalWorksStarted;
  Event<> TechnicalWorksEnded;

  /// Returns the details of the current maintenance, or nullopt if there is none.
  const std::optional<data::TechnicalWorksDataResponse>& TechnicalWorks() const { return _maintenance; }

  /// Loads the maintenance status from the server. Returns true if the server is under maintenance.
  Task<bool> WaitForTechnicalWorks();

  /// Waits until the maintenance is over.
  Task<> Completion();

 private:
  static constexpr float MinPollSeconds = 4;
  static constexpr float MaxPollSeconds = 6;

  void OnUpdate(const data::TechnicalWorksStatusData& status);
  Task<> PollUntilMaintenanceEnds();

  Inject<TechnicalWorksMethods> _server;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<IUIController> _uiController;
  InjectOptional<IGameRoomActions> _gameRoomActions;
  std::optional<data::TechnicalWorksDataResponse> _maintenance;
  AtomicBool _isPolling;
  Refresher _refresher;
};

}  // namespace client
