#include "game_cards_controller.h"

#include "quarn_presets_service.h"
#include "room/delayable_action_queue.h"
#include "services/analytics/anal_service.h"
#include "services/configs/presets_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void GameCardsController::OnCreate() {
  _processor->StateCheckActionsHandlers.Add(this);
  _processor->CardsActionsHandlers.Add(this);
  _processor->RoomStateActionsHandlers.Add(this);
  _presets->CardsVisualPresetsChanged.Add(this, [this] { std::ranges::for_each(_cards, &GameCard::UpdateCardVisual); });
}

const CardsMovementPresets& GameCardsController::Presets() const { return _presets->CardsMovementPresets; }

void GameCardsController::AddDelay(float seconds) { _queue->AccumulateDelay(seconds); }

bool GameCardsController::HasPassedSince(double time, float seconds) const {
  return Loop::Current().GameTime.Now() - time >= seconds;
}

PlayerCardsZone* GameCardsController::GetPlayerCardsZone(std::int64_t playerId) const {
  if (playerId == _room->SelfPlayerId()) {
    return &*_hand;
  }
  auto zone = std::ranges::find(_opponents, std::optional(playerId), &PlayerCardsZone::PlayerId);
  if (zone != _opponents.end()) {
    return *zone;
  }
  LogError("Unable to find player cards zone for {0}", playerId);
  return nullptr;
}

// Dealing.

void GameCardsController::CreateCardsIfNeeded() {
  const data::QuarnSettings* settings = _room->GameSettings();
  if (!settings || std::ssize(_cards) == settings->DeckSize) {
    return;
  }
  LogInfo("CreateCardsIfNeeded: {0}", settings->DeckSize);
  for (GameCard* card : std::exchange(_cards, {})) {
    card->DestroyCard();
  }
  for (int i = 0; i < settings->DeckSize; ++i) {
    _cards.push_back(&Make<GameCard>(GetNode()));
  }
  _bodies.assign(_cards.begin(), _cards.end());
}

/// All cards lie in the stock again, and nobody knows them but the trump.
void GameCardsController::FillDeckCardsZone(const data::QuarnRoomGameData* data) {
  Sprite back = _fonts->FindPicture(_tablePresets->GamePresets.GetTablePreset(_styleId).CardTexture);
  std::optional<data::Card> trump;
  if (data && data->TrumpCard) {
    trump = data::AsCard(*data->TrumpCard);
  }
  for (GameCard* card : _cards) {
    card->ClearCard(back);
    if (trump && card == _cards.front()) {
      card->SetCard(*trump);
    }
  }
  _deck->Fill(_cards, trump);
  _hand->SetTrump(trump ? std::optional(trump->Suit) : std::nullopt);
}

/// Gives how long it takes until the next step may begin.
float GameCardsController::PerformDealing(const Update& update, bool immediate) {
  LogInfo("Perform dealing");
  DealtAnew.Raise();
  const data::QuarnRoomGameData* data = update->GameData ? &*update->GameData : nullptr;
  CreateCardsIfNeeded();
  FillDeckCardsZone(data);
  if (!data || !data->TrumpCard) {
    return 0;
  }
  float delay = MoveCardsFromDeck(FindDeals(update), immediate ? 0 : Presets().DelayBeforeDealing, immediate, false);
  if (!immediate) {
    _sounds->Play(SoundType::QuarnCardsDealing);
  }
  return delay + Presets().DelayBeforePlayerHandSorting;
}

/// All that have left the stock so far, in the order in which they did. Those on the table are left out.
std::vector<GameCardsController::Deal> GameCardsController::FindDeals(const Update& update) const {
  std::vector<Deal> deals;
  const std::vector<int>& released = update->GameData->ReleaseOrdinals;
  for (int ordinal = 0; ordinal < std::ssize(_cards) - update->GameData->DeckCount; ++ordinal) {
    if (std::ranges::find(released, ordinal) != released.end()) {
      deals.push_back({&*_release, {}});
    } else if (std::optional<DealtCard> card = FindDealtCard(*update, ordinal)) {
      std::ranges::copy(FindDeals(std::vector{*card}), std::back_inserter(deals));
    }
  }
  return deals;
}

std::vector<GameCardsController::Deal> GameCardsController::FindDeals(const std::vector<DealtCard>& cards) const {
  std::vector<Deal> deals;
  for (const DealtCard& card : cards) {
    if (PlayerCardsZone* zone = GetPlayerCardsZone(card.playerId)) {
      deals.push_back({zone, card.card});
    }
  }
  return deals;
}

/// The first one starts after `delay`. Gives when the one after the last would.
float GameCardsController::MoveCardsFromDeck(const std::vector<Deal>& deals, float delay, bool immediate,
                                             bool withSound) {
  float slotDelay = delay;
  float step = std::min(Presets().DelayBeforeNextCardToPlayer,
                        Presets().MaxTotalDelayOfDealing / static_cast<float>(std::max(deals.size(), std::size_t{1})));
  for (const Deal& deal : deals) {
    GameCard* card = _deck->GetTopCard();
    if (!card) {
      break;
    }
    if (deal.card) {
      card->SetCard(data::AsCard(*deal.card));
    }
    if (withSound && deal.zone != &*_release) {
      _sounds->PlayDelayedSound(SoundType::CardNewFromDeckToHand, delay);
    }
    card->MoveCard(*deal.zone, {.immediate = immediate, .delay = delay, .slotDelay = slotDelay});
    delay += step;
  }
  return delay;
}

void GameCardsController::OnGameplayEntered(const Update& update) { AddDelay(PerformDealing(update, false)); }

void GameCardsController::OnTableCreatedOrReset(const Update& update) {
  LogInfo("Table reset");
  ResetCards(update);
}

void GameCardsController::ResetCards(const Update& update) {
  for (GameCard* card : _cards) {
    card->CancelMovePending();
  }
  _release->RegenerateSeed(update->GameId);
  PerformDealing(update, true);
  if (update->GameData) {
    SetCardsToTableZone(update->GameData->Table);
  }
  for (GameCard* card : _cards) {
    card->Settle();
  }
}

/// They come from the stock, where they are left when the hands have been dealt.
void GameCardsController::SetCardsToTableZone(const std::vector<data::TableSlot>& table) {
  for (const data::TableSlot& cards : table) {
    TableCardsZoneSlot* slot = _table->GetNextFreeSlot();
    for (std::optional<int> code : {std::optional(cards.Down), cards.Up}) {
      GameCard* card = _deck->GetTopCard();
      if (code && card && slot) {
        card->SetCard(data::AsCard(*code));
        _table->PlaceCardInSlot(*card, *slot, true);
      }
    }
  }
}

// Moves.

void GameCardsController::OnCardMove(data::Card card, std::optional<data::Card> downCard, std::int64_t playerId) {
  PlayerCardsZone* zone = GetPlayerCardsZone(playerId);
  TableCardsZoneSlot* slot = downCard ? _table->GetSlotWithDownCard(*downCard) : _table->GetNextFreeSlot();
  GameCard* played = nullptr;
  if (zone == &*_hand) {
    played = _hand->GetCardById(AsInt(card));
  } else if (zone && (played = zone->GetFirstCard())) {
    played->SetCard(card);
    _sounds->Play(SoundType::CardFromOpponentToTable);
  }
  if (played && slot) {
    _table->PlaceCardInSlot(*played, *slot);
  } else {
    LogInfo("Skipping self player card move");
  }
  AddDelay(Presets().DelayAfterCardMove);
  _lastMoveTime = Loop::Current().GameTime.Now();
}

void GameCardsController::OnCardsRelease(const std::vector<DealtCard>& cardsToDeal) {
  TakeBackPendingCards();
  float delay = Presets().DelayBeforeCardsRelease;
  for (GameCard* card : _table->GetCardsOnTableInDiscardOrder()) {
    card->MoveCard(*_release, {.delay = delay});
    delay += Presets().DelayBeforeNextCardToRelease;
  }
  _sounds->PlayDelayedSound(SoundType::OnCardsRelease, delay);
  AddDelay(MoveCardsFromDeck(FindDeals(cardsToDeal), delay + Presets().DelayAfterCardsRelease, false, true));
  _lastReleaseTime = Loop::Current().GameTime.Now();
}

void GameCardsController::OnPlayerTake(const std::vector<DealtCard>& cardsToDeal, int /*cardsToTakeCount*/,
                                       std::int64_t takerId) {
  TakeBackPendingCards();
  PlayerCardsZone* taker = GetPlayerCardsZone(takerId);
  float step =
      taker == &*_hand ? Presets().DelayBeforeNextCardToSelfPlayerTaker : Presets().DelayBeforeNextCardToPlayerTaker;
  float delay = 0;
  for (GameCard* card : taker ? _table->GetCardsOnTable() : std::vector<GameCard*>()) {
    if (delay == 0) {
      _sounds->Play(SoundType::CardFromTableToHand);
    }
    card->MoveCard(*taker, {.delay = delay});
    delay += step;
  }
  AddDelay(MoveCardsFromDeck(FindDeals(cardsToDeal), delay, false, true) + Presets().DelayAfterPlayerTake);
}

/// What the player has laid too late for this bout is still his.
void GameCardsController::TakeBackPendingCards() {
  for (GameCard* card : _cards) {
    if (card->MovePending()) {
      card->ResetMovePending(false);
    }
  }
}

void GameCardsController::OnGameOver(const Update&) {
  for (GameCard* card : _cards) {
    if (card->CurrentZone() != &*_release) {
      card->MoveCard(*_release, {.preset = &Presets().GetPresetByTag("GameOver")});
    }
  }
}

bool GameCardsController::CardsReleaseStartAllowed() {
  return HasPassedSince(_lastMoveTime, Presets().MinTimeBetweenMoveAndBeating);
}

bool GameCardsController::PlayerTakeStartAllowed() {
  return HasPassedSince(_lastMoveTime, Presets().MinTimeBetweenMoveAndTakingCards);
}

bool GameCardsController::GameOverStartAllowed() {
  return HasPassedSince(_lastMoveTime, Presets().MinTimeBetweenMoveAndEndGame) &&
         HasPassedSince(_lastReleaseTime, Presets().MinTimeBetweenReleaseAndEndGame);
}

// What the server says.

void GameCardsController::OnValidateTableSlots(const std::vector<data::TableSlot>& table,
                                               const std::vector<int>& selfCards) {
  std::vector<TableCardsZoneSlot*> slots = _table->GetSlots();
  for (std::size_t i = 0; i < slots.size(); ++i) {
    for (GameCard* card : {slots[i]->UpCard, slots[i]->DownCard}) {
      if (!card || !card->MovePending()) {
        continue;
      }
      bool isUp = card == slots[i]->UpCard;
      std::optional<int> expected;
      if (i < table.size()) {
        expected = isUp ? table[i].Up : table[i].Down;
      }
      bool isInHand = std::ranges::find(selfCards, AsInt(card->Card().value())) != selfCards.end();
      if (expected || !isInHand) {
        card->ResetMovePending(expected && card->Is(*expected));
      }
    }
  }
}

void GameCardsController::OnValidateRoomState(const Update& update) {
  LogInfo("Validating Room State");
  bool isPlaying = update->IsInGame() && !update->IsGameOver();  // afterwards all cards lie on the discard pile
  std::optional<Fault> fault = isPlaying && update->GameData ? FindFault(update) : std::nullopt;
  if (fault) {
    LogError(fault->text);
    _analService->LogErrorUnexpectedTableReset(fault->key);
    ResetCards(update);
  }
}

std::optional<GameCardsController::Fault> GameCardsController::FindFault(const Update& update) const {
  const data::QuarnRoomGameData& data = *update->GameData;
  if (data.DeckCount != _deck->CardsCount()) {
    return Fault{"Incorrect deck count", "deck_count"};
  }
  if (data.ReleaseCount != _release->CardsCount()) {
    return Fault{"Incorrect discard count", "discard_count"};
  }
  for (const data::RoomUpdatePlayerDataOf<data::QuarnGame>* player : update->GetSpecificPlayers()) {
    const PlayerCardsZone* zone = player->GameData ? GetPlayerCardsZone(player->Id) : nullptr;
    if (zone == &*_hand && player->GameData->Cards && !IsHandRight(*player->GameData->Cards)) {
      return Fault{"SelfPlayer " + std::to_string(player->Id) + " cards were not in correct state",
                   "self_player_state"};
    }
    if (zone && zone != &*_hand && zone->CardsCount() != player->GameData->CardsCount) {
      return Fault{"Player " + std::to_string(player->Id) + " cards were not in correct state", "player_state"};
    }
  }
  return IsTableRight(data.Table) ? std::nullopt
                                  : std::optional(Fault{"Table cards were not in correct state", "table_state"});
}

/// Cards that the player has just laid may still be in his hand for the server.
bool GameCardsController::IsHandRight(const std::vector<int>& cards) const {
  std::vector<int> known;
  for (const GameCard* card : _cards) {
    bool isOwn = card->CurrentZone() == &*_hand;
    bool isLaid = card->MovePending() && std::ranges::find(cards, AsInt(card->Card().value())) != cards.end();
    if (isOwn || isLaid) {
      known.push_back(card->Card() ? AsInt(*card->Card()) : 0);
    }
  }
  return std::ranges::is_permutation(known, cards);
}

bool GameCardsController::IsTableRight(const std::vector<data::TableSlot>& table) const {
  std::vector<int> expected;
  for (const data::TableSlot& slot : table) {
    expected.push_back(slot.Down);
    if (slot.Up) {
      expected.push_back(*slot.Up);
    }
  }
  std::vector<int> known;
  for (const GameCard* card : _table->Cards()) {
    int code = card->Card() ? AsInt(*card->Card()) : 0;
    if (!card->MovePending() || std::ranges::find(expected, code) != expected.end()) {
      known.push_back(code);
    }
  }
  return std::ranges::is_permutation(known, expected);
}

// The screen.

void GameCardsController::OnLateUpdate() {
  _hand->KeepPlace();
  std::ranges::for_each(_opponents, &PlayerCardsZone::KeepPlace);
  bool hasMoved = false;
  for (InterfacePlace* edge : {&_tableTop, &_tableTopInside, &_tableBottom}) {
    hasMoved |= edge->HasMoved(GetStage());
  }
  if (hasMoved) {
    LayTable();
  }
  _sorter.Sort(*this, _bodies);
}

/// The stock and the discard pile lie beside the cards in play, half out of sight on a phone. The pile is farther out,
/// as it spreads. A wider screen shows both: there all of this is in the middle, or nearly so, as the trump needs room.
/// Between the players at the sides, the cards may lie further up.
void GameCardsController::LayTable() {
  constexpr float Phone = 1080;
  constexpr float ShareOnLeft = 0.53f;
  constexpr Margins Beside{216, 0, 96, 0};
  constexpr float Players = 232;  // at each side
  constexpr float Outside = 34;
  constexpr float MostScale = 1.25f;
  float width = GetNode().Size(Width);
  float left = (width - Phone) * ShareOnLeft;
  float bottom = _tableBottom.Place().y;
  Rect below{left + Beside.left, _tableTop.Place().y, Phone - Beside.left - Beside.right, bottom - _tableTop.Place().y};
  float insideLeft = std::max(below.x, Players);
  float insideTop = _tableTopInside.Place().y;
  Rect inside{insideLeft, insideTop, std::min(below.Right(), width - Players) - insideLeft, bottom - insideTop};
  _table->LayInto(std::array{below, inside}, std::min(width / Phone, MostScale));
  for (auto [zone, x] : {std::pair<CardsZone*, float>(&*_deck, -Outside), {&*_release, Phone + 2 * Outside}}) {
    Point at = Touch({left + x, below.Centre().y});
    zone->SetPose({{at.x, at.y, 0}});
  }
}

}  // namespace client
