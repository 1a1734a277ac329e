// How to use engine/json: a REST response, a hub event and a save file, from simple to special records.

#include "engine/json/json.h"

#include <iostream>
#include <map>

using namespace json;

/// A REST response. Most records look like this one: a struct with a list of its members.
struct TokenResponse {
  std::string Token;
  std::string RefreshToken;
  std::int64_t PlayerId = 0;
  bool AccountRestored = false;

  JSON(Token, RefreshToken, PlayerId, AccountRestored)
};

/// Enumerations need no list. Their names are known automatically.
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

/// A hub event, which shows what else the list can do:
///
///   Base        includes the members of the base class
///   As          converts a member, here to the name of the enumerator
///   ChosenBy    selects the type of the payload by the value of Type
///   Local       excludes a member from JSON
struct ChatMessage : Message {
  MessageType Type = MessageType::Text;
  std::variant<TextPayload, ReactionPayload> Payload;
  std::optional<Date> HiddenSince;
  bool IsSeen = false;

  JSON(Base<Message>(this), As<ByName>(Type), ChosenBy(Type, Payload), HiddenSince, Local(IsSeen))
};

/// A type with its own format: the functions Read and Write below convert a card to a single number and back.
struct Card {
  int suit = 0;
  int value = 0;
};

void Read(const Reader& reader, Card& card) {
  auto code = static_cast<int>(reader.GetInteger(0, 0xFFFF));
  card = {code >> 8, code & 0xFF};
}

void Write(Writer& writer, const Card& card) { writer.AddInteger(card.suit << 8 | card.value); }

/// A save file. Members that are missing in an older file keep their default values. Named sets the name in the file.
struct PlayerSave {
  int SoundVolume = 70;
  bool AdviceShown = true;
  std::map<std::string, int> LastBets;
  std::optional<Card> FavouriteCard;

  JSON(SoundVolume, Named("lobbyPlayAdviceShown", AdviceShown), LastBets, FavouriteCard)
};

int main() {
  // REST responses may have unknown members, and names in upper or lower case.
  auto token =
      FromText<TokenResponse>(R"({"token": "t", "REFRESHTOKEN": "r", "isNew": 1, "playerId": 7})", RestResponses);
  std::cout << token->RefreshToken << ' ' << token->PlayerId << '\n';

  // The payload may come before the type that it depends on.
  auto event =
      FromText<ChatMessage>(R"({"payload": {"itemId": "smile_3"}, "type": "Reaction", "id": "m1"})", HubPayloads);
  std::cout << std::get<ReactionPayload>(event->Payload).ItemId << '\n';

  auto save = FromText<PlayerSave>(R"({"lastBets": {"lisbon": 500}, "favouriteCard": 781})", Plain);
  save->SoundVolume += 5;
  std::cout << ToText(*save, Plain) << '\n';

  // Errors are returned, not thrown. They say what is wrong and where.
  auto broken = FromText<PlayerSave>(R"({"lastBets": {"lisbon": "much"}})", Plain);
  std::cout << broken.error << '\n';
}
