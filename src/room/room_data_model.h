#pragma once

#include "client.h"
#include "data/games.h"
#include "engine/core/scope.h"

namespace client {

class RoomStateService;

/// What the server tells of a room at one moment. Steps of the table outlive the next one, so it is shared.
template <class Game>
using RoomUpdate = std::shared_ptr<const data::RoomUpdateDataOf<Game>>;

/// The room in which the player sits, as the server has told it last. The table is still behind that: who goes by what
/// it shows takes the PresentedRoomDataModel.
class RoomDataModel : public Service {
 public:
  Event<> Updated;

  /// Where the room is. None if the player has left it, or was sent away.
  const std::optional<data::RoomConnectionData>& RoomConnectionData() const { return _connectionData; }
  std::string RoomId() const { return _connectionData ? _connectionData->RoomId : ""; }
  void UpdateRoomConnectionData(std::optional<data::RoomConnectionData> data);

  std::optional<std::int64_t> SelfPlayerId() const { return _selfPlayerId; }
  void SetSelfPlayerId(std::int64_t id);

  virtual const data::RoomSettings* RoomSettings() const = 0;      // none before the room is entered
  virtual int Seats() const = 0;                                   // 0 before that
  virtual const data::RoomUpdateData* RoomUpdateData() const = 0;  // none while there is no connection

  /// Forgets the update, so that the next one begins anew. Tells nobody.
  virtual void ClearRoomStateWithoutNotification() = 0;

  /// Forgets all but the settings.
  virtual void ClearModel();

 protected:
  Inject<RoomStateService> _roomStateService;

 private:
  std::optional<data::RoomConnectionData> _connectionData;
  std::optional<std::int64_t> _selfPlayerId;
};

/// The state of a room with the settings and the updates of its game.
template <class Game>
class RoomDataModelOf : public RoomDataModel {
 public:
  const data::RoomSettings* RoomSettings() const override { return SpecificRoomSettings(); }
  int Seats() const override { return _settings ? _settings->SpecificGameSettings.Seats : 0; }
  const data::RoomUpdateData* RoomUpdateData() const override { return _update.get(); }
  const data::RoomSettingsOf<Game>* SpecificRoomSettings() const { return _settings ? &*_settings : nullptr; }
  const typename Game::Settings* GameSettings() const { return _settings ? &_settings->SpecificGameSettings : nullptr; }
  const RoomUpdate<Game>& SpecificRoomUpdateData() const { return _update; }

  /// The update before this one. None if some were missed, or this is the first.
  const RoomUpdate<Game>& LastRoomUpdateData() const { return _lastUpdate; }

  void UpdateRoomSettings(data::RoomSettingsOf<Game> settings);

  /// Takes an update. Tells whether it is news, and not older than what is known.
  bool UpdateRoomData(RoomUpdate<Game> update);

  void ClearRoomStateWithoutNotification() override { _update = nullptr; }
  void ClearModel() override;

 private:
  std::optional<data::RoomSettingsOf<Game>> _settings;
  RoomUpdate<Game> _update;
  RoomUpdate<Game> _lastUpdate;
  int _nextSequentialNumber = 0;
};

/// The room as the table shows it now. Rules and buttons go by this, so that nobody plays on what he has not seen.
class PresentedRoomDataModel : public Service {
 public:
  Event<> Updated;

  virtual const data::RoomUpdateData* GeneralRoomUpdateData() const = 0;
  virtual void ClearRoomUpdateData() = 0;
};

template <class Game>
class PresentedRoomDataModelOf : public PresentedRoomDataModel {
 public:
  const RoomUpdate<Game>& RoomUpdateData() const { return _update; }  // none before the first

  /// Is called by the game screen alone, when the table has come so far.
  void SetRoomUpdateData(RoomUpdate<Game> update) {
    if (_update != update) {
      _update = std::move(update);
      Updated.Raise();
    }
  }

  const data::RoomUpdateData* GeneralRoomUpdateData() const override { return _update.get(); }
  void ClearRoomUpdateData() override { SetRoomUpdateData(nullptr); }

 private:
  RoomUpdate<Game> _update;
};

}  // namespace client
