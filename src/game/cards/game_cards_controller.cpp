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

bool GameCardsController::HasTimeElapsedSince(double time, float seconds) const {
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

/// Returns all cards to the deck and hides their values, except the trump card's.
void GameCardsController::FillDeckCardsZone(const data::QuarnRoomGameData* data) {
  Sprite back = _pictures->FindPicture(_tablePresets->GamePresets.GetTablePreset(_styleId).CardTexture);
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

/// Returns the delay in seconds until the next step may start.
float GameCardsController::PerformDealing(const Update& update, bool immediate) {
  LogInfo("Perform dealing");
  CardsReturnedToDeck.Raise();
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

/// Returns all cards dealt so far, in dealing order, except those on the table.
std::vector<GameCardsController::Deal> GameCardsController::FindDeals(const Update& update) const {
  std::vector<Deal> deals;
  const std::vector<int>& releaseOrdinals = update->GameData->ReleaseOrdinals;
  for (int ordinal = 0; ordinal < std::ssize(_cards) - update->GameData->DeckCount; ++ordinal) {
    if (std::ranges::find(releaseOrdinals, ordinal) != releaseOrdinals.end()) {
      deals.push_back({&*_discardPile, {}});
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

/// Deals the cards one after another, starting after `delay` seconds. Returns the delay at which the next card would
/// follow.
float GameCardsController::MoveCardsFromDeck(const std::vector<Deal>& deals, float delay, bool immediate,
                                             bool withSound) {
  float slotDelay = delay;
  float delayPerCard =
      std::min(Presets().DelayBeforeNextCardToPlayer,
               Presets().MaxTotalDelayOfDealing / static_cast<float>(std::max(deals.size(), std::size_t{1})));
  for (const Deal& deal : deals) {
    GameCard* card = _deck->GetTopCard();
    if (!card) {
      break;
    }
    if (deal.card) {
      card->SetCard(data::AsCard(*deal.card));
    }
    if (withSound && deal.zone != &*_discardPile) {
      _sounds->PlayDelayedSound(SoundType::CardNewFromDeckToHand, delay);
    }
    card->MoveCard(*deal.zone, {.immediate = immediate, .delay = delay, .slotDelay = slotDelay});
    delay += delayPerCard;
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
  _discardPile->RegenerateSeed(update->GameId);
  PerformDealing(update, true);
  if (update->GameData) {
    SetCardsToTableZone(update->GameData->Table);
  }
  for (GameCard* card : _cards) {
    card->Settle();
  }
}

/// Must be called after the hands have been dealt, because it takes its cards from the top of the deck.
void GameCardsController::SetCardsToTableZone(const std::vector<data::TableSlot>& table) {
  for (const data::TableSlot& tableSlot : table) {
    TableCardsZoneSlot* slot = _table->GetNextFreeSlot();
    for (std::optional<int> code : {std::optional(tableSlot.Down), tableSlot.Up}) {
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
  GameCard* playedCard = nullptr;
  if (zone == &*_hand) {
    playedCard = _hand->GetCardById(AsInt(card));
  } else if (zone && (playedCard = zone->GetFirstCard())) {
    playedCard->SetCard(card);
    _sounds->Play(SoundType::CardFromOpponentToTable);
  }
  if (playedCard && slot) {
    _table->PlaceCardInSlot(*playedCard, *slot);
  } else {
    LogInfo("Skipping self player card move");
  }
  AddDelay(Presets().DelayAfterCardMove);
  _lastMoveTime = Loop::Current().GameTime.Now();
}

void GameCardsController::OnCardsRelease(const std::vector<DealtCard>& cardsToDeal) {
  RollbackPendingCards();
  float delay = Presets().DelayBeforeCardsRelease;
  for (GameCard* card : _table->GetCardsOnTableInDiscardOrder()) {
    card->MoveCard(*_discardPile, {.delay = delay});
    delay += Presets().DelayBeforeNextCardToRelease;
  }
  _sounds->PlayDelayedSound(SoundType::OnCardsRelease, delay);
  AddDelay(MoveCardsFromDeck(FindDeals(cardsToDeal), delay + Presets().DelayAfterCardsRelease, false, true));
  _lastDiscardTime = Loop::Current().GameTime.Now();
}

void GameCardsController::OnPlayerTake(const std::vector<DealtCard>& cardsToDeal, int /*cardsToTakeCount*/,
                                       std::int64_t takerId) {
  RollbackPendingCards();
  PlayerCardsZone* taker = GetPlayerCardsZone(takerId);
  float delayPerCard =
      taker == &*_hand ? Presets().DelayBeforeNextCardToSelfPlayerTaker : Presets().DelayBeforeNextCardToPlayerTaker;
  float delay = 0;
  for (GameCard* card : taker ? _table->GetCardsOnTable() : std::vector<GameCard*>()) {
    if (delay == 0) {
      _sounds->Play(SoundType::CardFromTableToHand);
    }
    card->MoveCard(*taker, {.delay = delay});
    delay += delayPerCard;
  }
  AddDelay(MoveCardsFromDeck(FindDeals(cardsToDeal), delay, false, true) + Presets().DelayAfterPlayerTake);
}

/// Returns cards to the player's hand if they were played too late for this bout.
void GameCardsController::RollbackPendingCards() {
  for (GameCard* card : _cards) {
    if (card->MovePending()) {
      card->ResetMovePending(false);
    }
  }
}

void GameCardsController::OnGameOver(const Update&) {
  for (GameCard* card : _cards) {
    if (card->CurrentZone() != &*_discardPile) {
      card->MoveCard(*_discardPile, {.preset = &Presets().GetPresetByTag("GameOver")});
    }
  }
}

bool GameCardsController::CardsReleaseStartAllowed() {
  return HasTimeElapsedSince(_lastMoveTime, Presets().MinTimeBetweenMoveAndBeating);
}

bool GameCardsController::PlayerTakeStartAllowed() {
  return HasTimeElapsedSince(_lastMoveTime, Presets().MinTimeBetweenMoveAndTakingCards);
}

bool GameCardsController::GameOverStartAllowed() {
  return HasTimeElapsedSince(_lastMoveTime, Presets().MinTimeBetweenMoveAndEndGame) &&
         HasTimeElapsedSince(_lastDiscardTime, Presets().MinTimeBetweenReleaseAndEndGame);
}

// Comparison with the server's state.

void GameCardsController::OnValidateTableSlots(const std::vector<data::TableSlot>& table,
                                               const std::vector<int>& selfCards) {
  std::vector<TableCardsZoneSlot*> slots = _table->GetSlots();
  for (std::size_t i = 0; i < slots.size(); ++i) {
    for (GameCard* card : {slots[i]->UpCard, slots[i]->DownCard}) {
      if (!card || !card->MovePending()) {
        continue;
      }
      bool isUpCard = card == slots[i]->UpCard;
      std::optional<int> expected;
      if (i < table.size()) {
        expected = isUpCard ? table[i].Up : table[i].Down;
      }
      bool isInHand = std::ranges::find(selfCards, AsInt(card->Card().value())) != selfCards.end();
      if (expected || !isInHand) {
        card->ResetMovePending(expected && card->HasCode(*expected));
      }
    }
  }
}

void GameCardsController::OnValidateRoomState(const Update& update) {
  LogInfo("Validating Room State");
  bool isPlaying = update->IsInGame() && !update->IsGameOver();  // after a game, all cards are on the discard pile
  std::optional<Mismatch> mismatch = isPlaying && update->GameData ? FindMismatch(update) : std::nullopt;
  if (mismatch) {
    LogError(mismatch->text);
    _analService->LogErrorUnexpectedTableReset(mismatch->key);
    ResetCards(update);
  }
}

std::optional<GameCardsController::Mismatch> GameCardsController::FindMismatch(const Update& update) const {
  const data::QuarnRoomGameData& data = *update->GameData;
  if (data.DeckCount != _deck->CardsCount()) {
    return Mismatch{"Incorrect deck count", "deck_count"};
  }
  if (data.ReleaseCount != _discardPile->CardsCount()) {
    return Mismatch{"Incorrect discard count", "discard_count"};
  }
  for (const data::RoomUpdatePlayerDataOf<data::QuarnGame>* player : update->GetSpecificPlayers()) {
    const PlayerCardsZone* zone = player->GameData ? GetPlayerCardsZone(player->Id) : nullptr;
    if (zone == &*_hand && player->GameData->Cards && !IsHandInSync(*player->GameData->Cards)) {
      return Mismatch{"SelfPlayer " + std::to_string(player->Id) + " cards were not in correct state",
                      "self_player_state"};
    }
    if (zone && zone != &*_hand && zone->CardsCount() != player->GameData->CardsCount) {
      return Mismatch{"Player " + std::to_string(player->Id) + " cards were not in correct state", "player_state"};
    }
  }
  return IsTableInSync(data.Table) ? std::nullopt
                                   : std::optional(Mismatch{"Table cards were not in correct state", "table_state"});
}

/// On the server, cards that the player has just played may still be in the hand.
bool GameCardsController::IsHandInSync(const std::vector<int>& cards) const {
  std::vector<int> actual;
  for (const GameCard* card : _cards) {
    bool isInHand = card->CurrentZone() == &*_hand;
    bool isPending = card->MovePending() && std::ranges::find(cards, AsInt(card->Card().value())) != cards.end();
    if (isInHand || isPending) {
      actual.push_back(card->Card() ? AsInt(*card->Card()) : 0);
    }
  }
  return std::ranges::is_permutation(actual, cards);
}

bool GameCardsController::IsTableInSync(const std::vector<data::TableSlot>& table) const {
  std::vector<int> expected;
  for (const data::TableSlot& slot : table) {
    expected.push_back(slot.Down);
    if (slot.Up) {
      expected.push_back(*slot.Up);
    }
  }
  std::vector<int> actual;
  for (const GameCard* card : _table->Cards()) {
    int code = card->Card() ? AsInt(*card->Card()) : 0;
    if (!card->MovePending() || std::ranges::find(expected, code) != expected.end()) {
      actual.push_back(code);
    }
  }
  return std::ranges::is_permutation(actual, expected);
}

// Layout.

void GameCardsController::OnLateUpdate() {
  _hand->UpdatePosition();
  std::ranges::for_each(_opponents, &PlayerCardsZone::UpdatePosition);
  bool hasMoved = false;
  for (NodeAnchor* edge : {&_tableTop, &_tableTopInside, &_tableBottom}) {
    hasMoved |= edge->HasMovedSinceLastCall(GetStage());
  }
  if (hasMoved) {
    LayOutTable();
  }
  _sorter.Sort(*this, _bodies);
}

/// Places the deck to the left of the cards in play, and the discard pile to the right. On phones, both are half
/// off-screen; the pile is farther out because its cards are scattered. On wider screens, everything is roughly
/// centred, with some space for the trump card. The cards in play may extend upwards between the players at the sides.
void GameCardsController::LayOutTable() {
  constexpr float PhoneWidth = 1080;
  constexpr float LeftFraction = 0.53f;
  constexpr Margins SideMargins{216, 0, 96, 0};
  constexpr float SidePlayerWidth = 232;
  constexpr float EdgeOverhang = 34;
  constexpr float MaxScale = 1.25f;
  float width = GetNode().Size(Width);
  float left = (width - PhoneWidth) * LeftFraction;
  float bottom = _tableBottom.Position().y;
  Rect belowPlayersRect{left + SideMargins.left, _tableTop.Position().y,
                        PhoneWidth - SideMargins.left - SideMargins.right, bottom - _tableTop.Position().y};
  float insideLeft = std::max(belowPlayersRect.x, SidePlayerWidth);
  float insideTop = _tableTopInside.Position().y;
  Rect betweenPlayersRect{insideLeft, insideTop,
                          std::min(belowPlayersRect.Right(), width - SidePlayerWidth) - insideLeft, bottom - insideTop};
  _table->FitInto(std::array{belowPlayersRect, betweenPlayersRect}, std::min(width / PhoneWidth, MaxScale));
  for (auto [zone, x] :
       {std::pair<CardsZone*, float>(&*_deck, -EdgeOverhang), {&*_discardPile, PhoneWidth + 2 * EdgeOverhang}}) {
    Point position = PointOnPlane({left + x, belowPlayersRect.Centre().y});
    zone->SetPose({{position.x, position.y, 0}});
  }
}

}  // namespace client
