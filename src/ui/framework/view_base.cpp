#include "view_base.h"

namespace client {

void Parse(Words& words, ScreenLayer& layer) {
  using enum ScreenLayer;
  constexpr std::pair<std::string_view, ScreenLayer> Names[] = {
      {"WorldSpace", WorldSpace},
      {"Preloader", Preloader},
      {"Lobby", Lobby},
      {"LobbyPopup", LobbyPopup},
      {"GameScreen", GameScreen},
      {"RaiseBetDialog", RaiseBetDialog},
      {"GameScreenHeader", GameScreenHeader},
      {"ProfileDialog", ProfileDialog},
      {"GameScreenPopup", GameScreenPopup},
      {"Popup", Popup},
      {"WaitingScreen", WaitingScreen},
      {"ConnectionLost", ConnectionLost},
      {"Reels", Reels},
      {"Overlay", Overlay},
  };
  std::string_view word = words.Next();
  auto found = std::ranges::find(Names, word, &std::pair<std::string_view, ScreenLayer>::first);
  if (found == std::end(Names)) {
    throw std::invalid_argument("there is no layer " + std::string(word));
  }
  layer = found->second;
}

}  // namespace client
