// A REST answer, a hub event and a save file, in the order in which one meets what a record can need.

#include "engine/json/json.h"

#include <iostream>
#include <map>

using namespace json;

/// A REST answer. Most records are like this one: its list names the members.
struct TokenResponse {
  std::string Token;
  std::string RefreshToken;
  std::int64_t PlayerId = 0;
  bool AccountRestored = false;

  JSON(Token, RefreshToken, PlayerId, AccountRestored)
};

/// Enumerations need nothing.
enum class MessageType { Text, Reaction };

struct TextPayload {
  std::string Text;

  JSON(Text)
};

struct ReactionPayload {
  std::string ItemId;

  JSON(ItemId)
};

struct Message {
  std::string Id;
  std::int64_t PlayerId = 0;

  JSON(Id, PlayerId)
};

/// A hub event. It adds to another record, and its type tells what its payload is.
struct ChatMessage : Message {
  MessageType Type = MessageType::Text;
  std::variant<TextPayload, ReactionPayload> Payload;
  std::optional<Date> HiddenSince;
  bool IsSeen = false;

  JSON(Base<Message>(this), As<ByName>(Type), ChosenBy(Type, Payload), HiddenSince, Local(IsSeen))
};

/// Travels as one number. A pair of functions beside a type tells so.
struct Card {
  int suit = 0;
  int value = 0;
};

void Read(const Reader& reader, Card& card) {
  auto code = static_cast<int>(reader.GetInteger(0, 0xFFFF));
  card = {code >> 8, code & 0xFF};
}

void Write(Writer& writer, const Card& card) { writer.AddInteger(card.suit << 8 | card.value); }

/// A save file. What an older file lacks keeps the value that it has here.
struct PlayerSave {
  int SoundVolume = 70;
  bool AdviceShown = true;
  std::map<std::string, int> LastBets;
  std::optional<Card> FavouriteCard;

  JSON(SoundVolume, Named("lobbyPlayAdviceShown", AdviceShown), LastBets, FavouriteCard)
};

int main() {
  auto token =
      FromText<TokenResponse>(R"({"token": "t", "REFRESHTOKEN": "r", "isNew": 1, "playerId": 7})", RestAnswers);
  std::cout << token->RefreshToken << ' ' << token->PlayerId << '\n';

  auto event =
      FromText<ChatMessage>(R"({"payload": {"itemId": "smile_3"}, "type": "Reaction", "id": "m1"})", HubPayloads);
  std::cout << std::get<ReactionPayload>(event->Payload).ItemId << '\n';

  auto save = FromText<PlayerSave>(R"({"lastBets": {"lisbon": 500}, "favouriteCard": 781})", Plain);
  save->SoundVolume += 5;
  std::cout << ToText(*save, Plain) << '\n';

  auto broken = FromText<PlayerSave>(R"({"lastBets": {"lisbon": "much"}})", Plain);
  std::cout << broken.error << '\n';
}
