/*
 * Gives the lobby header its rules text by formatting the game's settings with the help of the
 * injected configs.
 */
#pragma once

#include "game_screen_header.h"

namespace client {

class ConfigsKeeper;

class QuarnLobbyGameScreenHeader final : public LobbyGameScreenHeader<data::QuarnGame> {
 private:
  std::string DescribeRules(const data::QuarnSettings& settings) const override {
    return DescribeQuarnRules(settings, *_configsKeeper);
  }

  Inject<ConfigsKeeper> _configsKeeper;
};

}  // namespace client
