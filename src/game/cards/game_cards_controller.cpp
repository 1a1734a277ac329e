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
    return &*_ownHand;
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
  std::ranges::for_each(_cards, &GameCard::DestroyCard);
  _cards.clear();
  for (int i = 0; i < settings->DeckSize; ++i) {
    _cards.push_back(&Make<GameCard>(GetNode()));
  }
  _bodies.assign(_cards.begin(), _cards.end());
}

/// Moves all cards back to the deck. Hides their values, except that of the trump card.
void GameCardsController::FillDeckCardsZone(const data::QuarnRoomGameData* data) {
  Sprite back = _pictures->FindPicture(_tablePresets->GamePresets.GetTablePreset(_styleId).CardTexture);
  std::optional<data::Card> trump;
  if (data && data->TrumpCard) {
    trump = data::AsCard(*data->TrumpCard);
  }
  for (GameCard* card : _cards) {
    card->ClearCard(back);
  }
  if (trump && !_cards.empty()) {
    _cards.front()->SetCard(*trump);
  }
  _deck->Fill(_cards, trump);
  _ownHand->SetTrump(trump ? std::optional(trump->Suit) : std::nullopt);
}

/// Moves all cards back to the deck and deals them. Returns the delay, in seconds, before the next step may start.
float GameCardsController::PerformDealing(const Update& update, bool immediate) {
  LogInfo("Perform dealing");
  DealStarting.Raise();
  _discardPile->RegenerateSeed(update->GameId);
  const data::QuarnRoomGameData* data = update->GameData ? &*update->GameData : nullptr;
  CreateCardsIfNeeded();
  FillDeckCardsZone(data);
  constexpr float NoDelay = 0;
  if (!data || !data->TrumpCard) {
    return NoDelay;
  }
  float delayBeforeDealing = immediate ? NoDelay : Presets().DelayBeforeDealing;
  float dealingEndDelay = ScheduleDealing(PlanDealing(update), {.delay = delayBeforeDealing, .immediate = immediate});
  if (!immediate) {
    _sounds->Play(SoundType::QuarnCardsDealing);
  }
  return dealingEndDelay + Presets().DelayBeforePlayerHandSorting;
}

/// Returns the cards in the hands and on the discard pile, in dealing order. Those on the table are dealt afterwards.
/// An ordinal is a card's position among all cards in dealing order, starting at 0.
std::vector<GameCardsController::Deal> GameCardsController::PlanDealing(const Update& update) const {
  std::vector<Deal> deals;
  const data::QuarnRoomGameData& data = *update->GameData;
  std::ptrdiff_t dealtCount = std::ssize(_cards) - data.DeckCount;
  for (int ordinal = 0; ordinal < dealtCount; ++ordinal) {
    bool isDiscarded = std::ranges::find(data.ReleaseOrdinals, ordinal) != data.ReleaseOrdinals.end();
    if (isDiscarded) {
      deals.push_back({.zone = &*_discardPile});
    } else if (std::optional<DealtCard> card = FindCardInHands(*update, ordinal)) {
      AddDeal(*card, deals);
    }
  }
  return deals;
}

std::vector<GameCardsController::Deal> GameCardsController::PlanDealing(const std::vector<DealtCard>& cards) const {
  std::vector<Deal> deals;
  for (const DealtCard& card : cards) {
    AddDeal(card, deals);
  }
  return deals;
}

void GameCardsController::AddDeal(const DealtCard& card, std::vector<Deal>& deals) const {
  if (PlayerCardsZone* hand = GetPlayerCardsZone(card.playerId)) {
    deals.push_back({.zone = hand, .cardCode = card.card});
  }
}

/// Deals the cards one after another. Returns the delay, in seconds, after which another card could be dealt.
float GameCardsController::ScheduleDealing(const std::vector<Deal>& deals, const DealOptions& options) {
  auto cardCount = static_cast<float>(std::max<std::size_t>(deals.size(), 1));
  float delayPerCard = std::min(Presets().DelayBeforeNextCardToPlayer, Presets().MaxTotalDelayOfDealing / cardCount);
  float delay = options.delay;
  for (const Deal& deal : deals) {
    GameCard* card = _deck->GetTopCard();
    if (!card) {
      break;
    }
    if (deal.cardCode) {
      card->SetCard(data::AsCard(*deal.cardCode));
    }
    if (options.withSound && deal.zone != &*_discardPile) {
      _sounds->PlayDelayedSound(SoundType::CardNewFromDeckToHand, delay);
    }
    // Each hand makes room for all its new cards at once, when the first card leaves the deck.
    card->MoveCard(*deal.zone, {.immediate = options.immediate, .delay = delay, .makeRoomDelay = options.delay});
    delay += delayPerCard;
  }
  return delay;
}

void GameCardsController::OnGameplayEntered(const Update& update) {
  float dealingSeconds = PerformDealing(update, /*immediate=*/false);
  AddDelay(dealingSeconds);
}

void GameCardsController::OnTableCreatedOrReset(const Update& update) {
  LogInfo("Table reset");
  ResetCards(update);
}

void GameCardsController::ResetCards(const Update& update) {
  for (GameCard* card : _cards) {
    card->CancelMovePending();
  }
  PerformDealing(update, /*immediate=*/true);
  if (update->GameData) {
    SetCardsToTableZone(update->GameData->Table);
  }
  for (GameCard* card : _cards) {
    card->Settle();  // the first cards in a hand are still making room for the later ones
  }
}

/// Moves cards from the top of the deck to the table.
void GameCardsController::SetCardsToTableZone(const std::vector<data::TableSlot>& table) {
  for (const data::TableSlot& tableSlot : table) {
    TableCardsZoneSlot* slot = _table->GetNextFreeSlot();
    if (!slot) {
      return;
    }
    MoveCardFromDeckToSlot(tableSlot.Down, *slot);
    if (tableSlot.Up) {
      MoveCardFromDeckToSlot(*tableSlot.Up, *slot);
    }
  }
}

void GameCardsController::MoveCardFromDeckToSlot(int cardCode, TableCardsZoneSlot& slot) {
  if (GameCard* card = _deck->GetTopCard()) {
    card->SetCard(data::AsCard(cardCode));
    _table->PlaceCardInSlot(*card, slot, /*immediate=*/true);
  }
}

// Moves.

void GameCardsController::OnCardMove(data::Card card, std::optional<data::Card> downCard, std::int64_t playerId) {
  PlayerCardsZone* hand = GetPlayerCardsZone(playerId);
  GameCard* playedCard = nullptr;
  if (hand == &*_ownHand) {
    playedCard = _ownHand->GetCardById(AsInt(card));
    if (!playedCard) {  // it is already on the table, because the player's own moves are shown immediately
      LogInfo("Skipping self player card move");
    }
  } else if (hand && hand->GetFirstCard()) {
    playedCard = hand->GetFirstCard();  // any will do, because all are face down
    playedCard->SetCard(card);
    _sounds->Play(SoundType::CardFromOpponentToTable);
  }
  TableCardsZoneSlot* slot = downCard ? _table->GetSlotWithDownCard(*downCard) : _table->GetNextFreeSlot();
  if (playedCard && slot) {
    _table->PlaceCardInSlot(*playedCard, *slot);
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
  delay += Presets().DelayAfterCardsRelease;
  float dealingEndDelay = ScheduleDealing(PlanDealing(cardsToDeal), {.delay = delay, .withSound = true});
  AddDelay(dealingEndDelay);
  _lastDiscardTime = Loop::Current().GameTime.Now();
}

void GameCardsController::OnPlayerTake(const std::vector<DealtCard>& cardsToDeal, int /*cardsToTakeCount*/,
                                       std::int64_t takerId) {
  RollbackPendingCards();
  PlayerCardsZone* taker = GetPlayerCardsZone(takerId);
  float delayAfterTaking = taker ? MoveTableCardsTo(*taker) : 0;
  float dealingEndDelay = ScheduleDealing(PlanDealing(cardsToDeal), {.delay = delayAfterTaking, .withSound = true});
  AddDelay(dealingEndDelay + Presets().DelayAfterPlayerTake);
}

/// Moves the cards on the table to a hand, one after another. Returns the delay, in seconds, after which another card
/// could be moved.
float GameCardsController::MoveTableCardsTo(PlayerCardsZone& taker) {
  std::vector<GameCard*> cards = _table->GetCardsOnTable();
  if (!cards.empty()) {
    _sounds->Play(SoundType::CardFromTableToHand);
  }
  float delayPerCard = &taker == &*_ownHand ? Presets().DelayBeforeNextCardToSelfPlayerTaker
                                            : Presets().DelayBeforeNextCardToPlayerTaker;
  float delay = 0;
  for (GameCard* card : cards) {
    card->MoveCard(taker, {.delay = delay});
    delay += delayPerCard;
  }
  return delay;
}

/// Moves cards back to the local player's hand if they were played too late for the attack that has just ended.
void GameCardsController::RollbackPendingCards() {
  for (GameCard* card : _cards) {
    if (card->MovePending()) {
      card->RollbackPendingMove();
    }
  }
}

void GameCardsController::OnGameOver(const Update& update) {
  if (!update->GameOver) {
    return;  // the game is over only for the local player, who can watch the others
  }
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
  const std::vector<TableCardsZoneSlot*> slots = _table->GetSlots();  // a copy, because rejected cards reorder them
  for (std::size_t i = 0; i < slots.size(); ++i) {
    std::optional<int> serverUpCard;
    std::optional<int> serverDownCard;
    if (i < table.size()) {
      serverUpCard = table[i].Up;
      serverDownCard = table[i].Down;
    }
    ValidatePendingCard(slots[i]->UpCard, serverUpCard, selfCards);
    ValidatePendingCard(slots[i]->DownCard, serverDownCard, selfCards);
  }
}

/// Confirms the move if the server has made it. Returns the card to the hand if another card has taken its place, or if
/// the server has put it elsewhere. In the last case, OnCardMove then plays it again.
void GameCardsController::ValidatePendingCard(GameCard* card, std::optional<int> serverCardInSamePlace,
                                              const std::vector<int>& selfCards) {
  if (!card || !card->MovePending()) {
    return;
  }
  if (serverCardInSamePlace == card->Code()) {
    card->ConfirmPendingMove();
    return;
  }
  bool isPlaceTaken = serverCardInSamePlace.has_value();
  bool isPlayedElsewhere = std::ranges::find(selfCards, card->Code()) == selfCards.end();
  if (isPlaceTaken || isPlayedElsewhere) {
    card->RollbackPendingMove();
  }
}

void GameCardsController::OnValidateRoomState(const Update& update) {
  LogInfo("Validating Room State");
  bool isPlaying = update->IsInGame() && !update->GameOver;
  if (!isPlaying || !update->GameData) {
    return;  // after a game, all cards are on the discard pile
  }
  if (std::optional<Mismatch> mismatch = FindMismatch(update)) {
    LogError(mismatch->text);
    _analytics->LogErrorUnexpectedTableReset(mismatch->key);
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
    const PlayerCardsZone* hand = player->GameData ? GetPlayerCardsZone(player->Id) : nullptr;
    if (!hand) {
      continue;
    }
    bool isOwnHand = hand == &*_ownHand;
    if (isOwnHand && player->GameData->Cards && !IsOwnHandInSync(*player->GameData->Cards)) {
      return Mismatch{"SelfPlayer " + std::to_string(player->Id) + " cards were not in correct state",
                      "self_player_state"};
    }
    if (!isOwnHand && hand->CardsCount() != player->GameData->CardsCount) {
      return Mismatch{"Player " + std::to_string(player->Id) + " cards were not in correct state", "player_state"};
    }
  }
  if (!IsTableInSync(data.Table)) {
    return Mismatch{"Table cards were not in correct state", "table_state"};
  }
  return {};
}

/// True if the local player's hand matches the hand on the server. Cards that the player has just played count as part
/// of the hand until the server has processed the move.
bool GameCardsController::IsOwnHandInSync(const std::vector<int>& serverCards) const {
  std::vector<int> ownCards;
  for (const GameCard* card : _cards) {
    bool isInHand = card->CurrentZone() == &*_ownHand;
    bool isInHandOnServer = std::ranges::find(serverCards, card->Code()) != serverCards.end();
    if (isInHand || (card->MovePending() && isInHandOnServer)) {
      ownCards.push_back(card->Code());
    }
  }
  return std::ranges::is_permutation(ownCards, serverCards);
}

/// True if the cards on the table match those on the server. Ignores cards that the local player has just played, if
/// the server has not processed the move yet.
bool GameCardsController::IsTableInSync(const std::vector<data::TableSlot>& table) const {
  std::vector<int> serverCards;
  for (const data::TableSlot& slot : table) {
    serverCards.push_back(slot.Down);
    if (slot.Up) {
      serverCards.push_back(*slot.Up);
    }
  }
  std::vector<int> tableCards;
  for (const GameCard* card : _table->Cards()) {
    bool isOnServer = std::ranges::find(serverCards, card->Code()) != serverCards.end();
    if (isOnServer || !card->MovePending()) {
      tableCards.push_back(card->Code());
    }
  }
  return std::ranges::is_permutation(tableCards, serverCards);
}

// Layout.

void GameCardsController::OnLateUpdate() {
  _ownHand->UpdatePosition();
  std::ranges::for_each(_opponents, &PlayerCardsZone::UpdatePosition);
  bool hasMoved = false;
  for (NodeAnchor* edge : {&_tableTop, &_tableTopBetweenPlayers, &_tableBottom}) {
    hasMoved |= edge->HasMovedSinceLastCall(GetStage());
  }
  if (hasMoved) {
    LayOutTable();
  }
  _sorter.Sort(*this, _bodies);
}

/// Places the deck to the left of the cards in play, and the discard pile to the right. On phones, both are partly
/// off-screen. On wider screens, everything is roughly centred. The cards in play may extend upwards into the space
/// between the players at the sides.
void GameCardsController::LayOutTable() {
  constexpr float PhoneWidth = 1080;
  constexpr float LeftShareOfExtraWidth = 0.53f;  // leaves some space for the trump card
  constexpr Margins SideMargins{216, 0, 96, 0};   // for the deck with the trump card, and for the discard pile
  constexpr float SidePlayerWidth = 232;
  constexpr float DeckOverhang = 34;
  constexpr float DiscardPileOverhang = 68;  // more than the deck, because the cards are scattered
  constexpr float MaxScale = 1.25f;
  float width = GetNode().Size(Width);
  float phoneAreaLeft = (width - PhoneWidth) * LeftShareOfExtraWidth;
  float phoneAreaRight = phoneAreaLeft + PhoneWidth;
  float top = _tableTop.Position().y;
  float bottom = _tableBottom.Position().y;
  Rect areaBelowPlayers{phoneAreaLeft + SideMargins.left, top, PhoneWidth - SideMargins.left - SideMargins.right,
                        bottom - top};
  float leftBetweenPlayers = std::max(areaBelowPlayers.x, SidePlayerWidth);
  float rightBetweenPlayers = std::min(areaBelowPlayers.Right(), width - SidePlayerWidth);
  float topBetweenPlayers = _tableTopBetweenPlayers.Position().y;
  Rect areaBetweenPlayers{leftBetweenPlayers, topBetweenPlayers, rightBetweenPlayers - leftBetweenPlayers,
                          bottom - topBetweenPlayers};
  _table->FitInto(std::array{areaBelowPlayers, areaBetweenPlayers}, std::min(width / PhoneWidth, MaxScale));
  float deckX = phoneAreaLeft - DeckOverhang;
  float discardPileX = phoneAreaRight + DiscardPileOverhang;
  float middle = areaBelowPlayers.Centre().y;
  MoveZone(*_deck, {deckX, middle});
  MoveZone(*_discardPile, {discardPileX, middle});
}

void GameCardsController::MoveZone(CardsZone& zone, Point stagePoint) const {
  Point position = PointOnPlane(stagePoint);
  zone.SetPose({{position.x, position.y, 0}});
}

}  // namespace client
