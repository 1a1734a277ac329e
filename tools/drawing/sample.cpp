#include "sample.h"

#include <set>
#include <sstream>

#include "engine/scene/animator.h"
#include "engine/scene/stage.h"
#include "engine/ui/ui.h"
#include "game/cards/mesh_card_drawer.h"
#include "game/cards/release_card_preview.h"
#include "players/badge/player_info_component.h"
#include "players/badge/trophy_container.h"
#include "runtime/time_service.h"
#include "ui/states/states.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/tabs_controller.h"
#include "ui/widgets/widget_timer.h"

namespace client {

namespace {

struct Player {
  int id;  // which also gives the face
  const char* league;
  const char* city = "";
  int tier = 0;
  const char* status = "";
};

const std::map<std::string, Player, std::less<>> Players = {
    {"Fox", {100190, "silver"}},
    {"Panda", {100078, "gold"}},
    {"Tiger", {100288, "gold", "", 0, "legend"}},
    {"Frog", {100118, "bronze"}},
    {"Wolf", {100091, "silver", "london", 1}},
    {"Unicorn", {100426, "gold", "kyoto", 3, "master"}},
    {"Owl", {100390, "silver", "rome", 2}},
    {"Lion", {100357, "silver", "prague", 1, "expert"}},
    {"Penguin", {100198, "bronze"}},
    {"Koala", {100970, "silver"}},
    {"Rabbit", {100310, "bronze"}},
    {"Raccoon", {100053, "bronze"}},
};

/// The T that is nearest: here or below, or else above.
template <class T>
T& Nearest(Node& node) {
  T* found = node.FindBelow<T>();
  found = found ? found : node.FindAbove<T>();
  if (!found) {
    throw std::invalid_argument("there is no " + std::string(core::NameOf<T>()) + " near " + node.Name());
  }
  return *found;
}

void ShowPlayer(Node& node, const std::string& name) {
  const Player& player = Players.at(name);
  data::PlayerPublic shown{.Id = player.id,
                           .Name = name,
                           .LeagueId = player.league,
                           .CityId = player.city,
                           .ProfileStatusId = player.status};
  if (player.tier > 0) {
    shown.TrophyTier = player.tier;
  }
  Nearest<PlayerInfoComponent>(node).SetPlayer(shown);
}

void ShowLeague(Node& node, const std::string& words) {
  std::istringstream text(words);
  std::string id;
  text >> id;
  int place = 0;
  if (auto* withPlace = text >> place ? node.FindBelow<LeagueAndPlaceComponent>() : nullptr) {
    withPlace->SetLeagueAndPlace(id, place);
  } else {
    Nearest<LeagueComponent>(node).SetLeague(id);
  }
}

void ShowTrophy(Node& node, const std::string& words) {
  std::istringstream text(words);
  data::Trophy trophy;
  int tier = 1;
  double boost = 1;
  text >> trophy.CityId >> tier >> boost;
  trophy.TrophyTier = tier;
  trophy.CityPointsRewardMultiplier = boost;
  Nearest<TrophyContainer>(node).SetData(trophy);
}

void ShowCard(Node& node, const std::string& name) {
  constexpr int Values = 13;
  data::Card card{data::CardSuit::Clubs, data::CardValue::Two};
  for (int i = 0; i < 4 * Values && ToText(card) != name; ++i) {
    card = {static_cast<data::CardSuit>(1 + i / Values), static_cast<data::CardValue>(1 + i % Values)};
  }
  if (auto* face = node.FindBelow<MeshCardDrawer>()) {
    face->SetValue(card);
  } else {
    Nearest<ReleaseCardPreview>(node).SetCard(card);
  }
}

/// Where there is none of these, what stands between the | goes to the texts inside, one after the other.
void Write(Node& node, const std::string& text) {
  if (auto* field = node.Find<TextField>()) {
    field->SetText(text);
  } else if (auto* slider = node.Find<Slider>()) {
    slider->SetQuietly(std::stof(text));
  } else if (auto* label = node.Find<LocalizedText>()) {
    label->SetText(text);
  } else if (auto* plain = node.Find<Text>()) {
    plain->SetText(text);
  } else {
    std::istringstream words(text);
    node.ForEachBelow<Text>([&words](Text& inside) {
      if (std::string word; std::getline(words, word, '|')) {
        Write(inside.GetNode(), word);
      }
    });
  }
}

/// Gives a face to all who have none, each time another one.
void ShowFaces(Node& page) {
  constexpr std::size_t Most = 16;
  std::set<Sprite> faces;
  page.ForEachBelow<AvatarComponent>([&, player = 0](AvatarComponent& avatar) mutable {
    Picture& animal = *avatar.GetNode().FindBelow("animal")->Find<Picture>();
    if (animal.GetPicture() || !avatar.GetNode().IsShown()) {
      return;
    }
    do {
      avatar.SetOwner(++player);
    } while (!faces.insert(animal.GetPicture()).second);
    if (faces.size() == Most) {
      faces.clear();
    }
  });
}

/// Or else a key, or a gap in a text, is seen as it stands.
void FindUnfilled(Node& page) {
  page.ForEachBelow<Text>([](Text& text) {
    if (text.GetNode().IsShown() && text.GetText().find('{') != std::string::npos) {
      LogError("{0} has a gap: {1}", text.GetNode().Name(), text.GetText());
    }
  });
}

}  // namespace

void Sample::ShowAll(Node& page) {
  if (All.empty()) {
    return;  // nobody has said what is in it
  }
  std::map<List*, std::vector<Sample*>> lists;
  for (Sample* sample : All) {
    if (Node* into = sample->_into->empty() ? nullptr : sample->Find(*sample->_into)) {
      sample->GetNode().SetParent(*into);
      if (auto* list = into->Find<List>()) {
        lists[list].push_back(sample);
        sample->GetNode().SetActive(false);  // until it comes into view
      }
    }
  }
  for (auto& [list, rows] : lists) {
    std::vector<std::size_t> headings;
    for (std::size_t i = 0; i < rows.size(); ++i) {
      if (rows[i]->_heading) {
        headings.push_back(i);
      }
    }
    auto show = [rows](std::size_t i) -> Component& {
      rows[i]->GetNode().SetActive(true);
      return *rows[i]->GetNode().Find<Component>();
    };
    list->ShowRows(rows.size(), show, 0, headings);
  }
  for (Sample* sample : std::exchange(All, {})) {
    if (Node* node = sample->_of->empty() ? &sample->GetNode() : sample->Find(*sample->_of)) {
      try {
        sample->Show(*node);
      } catch (const std::exception& fault) {
        LogError("a sample of {0}: {1}", node->Name(), fault.what());
      }
    }
  }
  page.GetStage().LayOut();  // brings rows into view
  for (const auto& [list, rows] : lists) {
    // A list that begins anew, as one that jumps to its end, hides its old rows: here they are also the new ones.
    list->ForEach<Component>([](Component& row, std::size_t) { row.GetNode().SetActive(true); });
  }
  page.GetStage().LayOut();
  ShowFaces(page);
  FindUnfilled(page);
}

/// In the nearest node around it that has it.
Node* Sample::Find(const std::string& path) const {
  auto findIn = [&path](Node& around) {
    Node* found = &around;
    std::istringstream names(path);
    for (std::string name; std::getline(names, name, '.') && found;) {
      const auto& inside = std::exchange(found, nullptr)->Children();
      if (std::isdigit(name[0])) {
        found = std::stoul(name) < inside.size() ? inside[std::stoul(name)] : nullptr;
      }
      for (std::size_t i = 0; i < inside.size() && !found; ++i) {
        found = inside[i]->FindBelow(name);
      }
    }
    return found;
  };
  for (Node* around = &GetNode(); around; around = around->Parent()) {
    if (Node* found = findIn(*around)) {
      return found;
    }
  }
  LogError("there is no {0}", path);
  return nullptr;
}

void Sample::Show(Node& node) const {
  if (!_shown->empty()) {
    node.SetActive(*_shown == "true");
  }
  if (!_player->empty()) {
    ShowPlayer(node, *_player);
  }
  if (!_league->empty()) {
    ShowLeague(node, *_league);
  }
  if (!_trophy->empty()) {
    ShowTrophy(node, *_trophy);
  }
  if (!_card->empty()) {
    ShowCard(node, *_card);
  }
  if (!_text->empty()) {
    Write(node, *_text);
  }
  if (_amount >= 0) {
    Nearest<Box>(node).SetAmount(_amount);
  }
  if (_seconds >= 0) {
    ShowTime(node);
  }
  if (!_state->empty()) {
    SetState(node, *_state);
  }
  if (auto* pager = _tab >= 0 ? node.Find<Pager>() : nullptr) {
    pager->GoToPanel(_tab, 0);
  } else if (_tab >= 0) {
    Nearest<TabsController>(node).SelectTab(_tab);
  }
  if (_scroll > 0) {
    Nearest<Scroll>(node).JumpTo(_scroll);
  }
  SetFlags(node, *_flags);
}

/// With a second in hand, so that all of them are still to be seen.
void Sample::ShowTime(Node& node) const {
  std::int64_t end = _time->ServerTimestampSeconds() + _seconds + 1;
  if (auto* timer = node.FindBelow<CountdownTimer>()) {
    timer->RunUntilTimestampSeconds(end);
  } else {
    Nearest<WidgetTimer>(node).SetFinishDate(end);
  }
}

/// Of the nearest node above that has such a look, or else of the first below.
void Sample::SetState(Node& node, const std::string& state) {
  bool isDone = false;
  for (Node* above = &node; above && !isDone; above = above->Parent()) {
    auto* states = above->Find<States>();
    isDone = states && states->ApplyItems(state);
  }
  node.ForEachBelow<States>([&](States& states) { isDone = isDone || states.ApplyItems(state); });
  if (!isDone) {
    LogError("nothing near {0} has the state {1}", node.Name(), state);
  }
}

/// In the nearest animator above that has it, or else in those below.
void Sample::SetFlags(Node& node, const std::string& flags) {
  std::istringstream words(flags);
  for (std::string flag; words >> flag;) {
    std::string name = flag.substr(0, flag.find('='));
    float value = flag == name ? 1 : std::stof(flag.substr(name.size() + 1));
    std::vector<Animator*> found;
    for (Node* above = &node; above && found.empty(); above = above->Parent()) {
      if (auto* animator = above->Find<Animator>(); animator && animator->Has(name)) {
        found.push_back(animator);
      }
    }
    if (found.empty()) {
      node.ForEachBelow<Animator>([&](Animator& animator) {
        if (animator.Has(name)) {
          found.push_back(&animator);
        }
      });
    }
    if (found.empty()) {
      LogError("no animator near {0} has {1}", node.Name(), name);
    }
    for (Animator* animator : found) {
      animator->Set(name, value);
    }
  }
}

}  // namespace client
