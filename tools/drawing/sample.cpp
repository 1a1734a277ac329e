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
  int id;  // also determines the avatar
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

/// Returns the first T in this node or its descendants, or else in its ancestors. Throws if there is none.
template <class T>
T& FindNearest(Node& node) {
  T* found = node.FindDescendant<T>();
  found = found ? found : node.FindAncestor<T>();
  if (!found) {
    throw std::invalid_argument("there is no " + std::string(core::NameOf<T>()) + " near " + node.Name());
  }
  return *found;
}

void ShowPlayer(Node& node, const std::string& name) {
  const Player& player = Players.at(name);
  data::PlayerPublic publicPlayer{.Id = player.id,
                                  .Name = name,
                                  .LeagueId = player.league,
                                  .CityId = player.city,
                                  .ProfileStatusId = player.status};
  if (player.tier > 0) {
    publicPlayer.TrophyTier = player.tier;
  }
  FindNearest<PlayerInfoComponent>(node).SetPlayer(publicPlayer);
}

void ShowLeague(Node& node, const std::string& value) {
  std::istringstream stream(value);
  std::string id;
  stream >> id;
  int rank = 0;
  if (auto* leagueAndRank = stream >> rank ? node.FindDescendant<LeagueAndPlaceComponent>() : nullptr) {
    leagueAndRank->SetLeagueAndPlace(id, rank);
  } else {
    FindNearest<LeagueComponent>(node).SetLeague(id);
  }
}

void ShowTrophy(Node& node, const std::string& value) {
  std::istringstream stream(value);
  data::Trophy trophy;
  int tier = 1;
  double boost = 1;
  stream >> trophy.CityId >> tier >> boost;
  trophy.TrophyTier = tier;
  trophy.CityPointsRewardMultiplier = boost;
  FindNearest<TrophyContainer>(node).SetData(trophy);
}

void ShowCard(Node& node, const std::string& name) {
  constexpr int ValueCount = 13;
  data::Card card{data::CardSuit::Clubs, data::CardValue::Two};
  for (int i = 0; i < 4 * ValueCount && ToText(card) != name; ++i) {
    card = {static_cast<data::CardSuit>(1 + i / ValueCount), static_cast<data::CardValue>(1 + i % ValueCount)};
  }
  if (auto* face = node.FindDescendant<MeshCardDrawer>()) {
    face->SetValue(card);
  } else {
    FindNearest<ReleaseCardPreview>(node).SetCard(card);
  }
}

/// Sets a text field, slider or text. For any other node, splits `text` at each | and sets the texts inside.
void SetText(Node& node, const std::string& text) {
  if (auto* field = node.Find<TextField>()) {
    field->SetText(text);
  } else if (auto* slider = node.Find<Slider>()) {
    slider->SetWithoutNotify(std::stof(text));
  } else if (auto* label = node.Find<LocalizedText>()) {
    label->SetText(text);
  } else if (auto* plain = node.Find<Text>()) {
    plain->SetText(text);
  } else {
    std::istringstream parts(text);
    node.ForEachDescendant<Text>([&parts](Text& child) {
      if (std::string part; std::getline(parts, part, '|')) {
        SetText(child.GetNode(), part);
      }
    });
  }
}

/// Gives each player without an avatar a different one.
void ShowFaces(Node& page) {
  constexpr std::size_t MaxFaces = 16;
  std::set<Sprite> faces;
  page.ForEachDescendant<AvatarComponent>([&, playerId = 0](AvatarComponent& avatar) mutable {
    Picture& animal = *avatar.GetNode().FindDescendant("animal")->Find<Picture>();
    if (animal.GetPicture() || !avatar.GetNode().IsShown()) {
      return;
    }
    do {
      avatar.SetOwner(++playerId);
    } while (!faces.insert(animal.GetPicture()).second);
    if (faces.size() == MaxFaces) {
      faces.clear();
    }
  });
}

/// Logs an error for each visible text that still contains a key or placeholder.
void ReportUnfilledPlaceholders(Node& page) {
  page.ForEachDescendant<Text>([](Text& text) {
    if (text.GetNode().IsShown() && text.GetText().find('{') != std::string::npos) {
      LogError("{0} has an unfilled placeholder: {1}", text.GetNode().Name(), text.GetText());
    }
  });
}

}  // namespace

void Sample::ShowAll(Node& page) {
  if (All.empty()) {
    return;  // the page has no samples
  }
  std::map<List*, std::vector<Sample*>> lists;
  for (Sample* sample : All) {
    if (Node* newParent = sample->_into->empty() ? nullptr : sample->Find(*sample->_into)) {
      sample->GetNode().SetParent(*newParent);
      if (auto* list = newParent->Find<List>()) {
        lists[list].push_back(sample);
        sample->GetNode().SetActive(false);  // until the list shows this row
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
    if (Node* node = sample->_for->empty() ? &sample->GetNode() : sample->Find(*sample->_for)) {
      try {
        sample->Show(*node);
      } catch (const std::exception& error) {
        LogError("Can't show a sample in {0}: {1}", node->Name(), error.what());
      }
    }
  }
  page.GetStage().LayOut();  // creates the visible rows
  for (const auto& [list, rows] : lists) {
    // A list that rebuilds its rows, for example to jump to its end, hides the old ones. Here, the rows are always the
    // same nodes, so show them again.
    list->ForEach<Component>([](Component& row, std::size_t) { row.GetNode().SetActive(true); });
  }
  page.GetStage().LayOut();
  ShowFaces(page);
  ReportUnfilledPlaceholders(page);
}

/// Finds a node by its path, starting with the nearest ancestor. Logs an error if there is no such node.
Node* Sample::Find(const std::string& path) const {
  auto findIn = [&path](Node& root) {
    Node* found = &root;
    std::istringstream names(path);
    for (std::string name; std::getline(names, name, '.') && found;) {
      const auto& children = std::exchange(found, nullptr)->Children();
      if (std::isdigit(name[0])) {
        found = std::stoul(name) < children.size() ? children[std::stoul(name)] : nullptr;
      }
      for (std::size_t i = 0; i < children.size() && !found; ++i) {
        found = children[i]->FindDescendant(name);
      }
    }
    return found;
  };
  for (Node* ancestor = &GetNode(); ancestor; ancestor = ancestor->Parent()) {
    if (Node* found = findIn(*ancestor)) {
      return found;
    }
  }
  LogError("No node found at {0}", path);
  return nullptr;
}

void Sample::Show(Node& node) const {
  if (!_active->empty()) {
    node.SetActive(*_active == "true");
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
    SetText(node, *_text);
  }
  if (_amount >= 0) {
    FindNearest<Box>(node).SetFillAmount(_amount);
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
    FindNearest<TabsController>(node).SelectTab(_tab);
  }
  if (_scroll > 0) {
    FindNearest<ScrollView>(node).JumpTo(_scroll);
  }
  SetFlags(node, *_flags);
}

/// Adds a second, so that the timer still shows the full time.
void Sample::ShowTime(Node& node) const {
  std::int64_t end = _time->ServerTimestampSeconds() + _seconds + 1;
  if (auto* timer = node.FindDescendant<CountdownTimer>()) {
    timer->RunUntilTimestampSeconds(end);
  } else {
    FindNearest<WidgetTimer>(node).SetFinishDate(end);
  }
}

/// Applies the state to the nearest ancestor that has it, or else to the first descendant.
void Sample::SetState(Node& node, const std::string& state) {
  bool isApplied = false;
  for (Node* ancestor = &node; ancestor && !isApplied; ancestor = ancestor->Parent()) {
    auto* states = ancestor->Find<States>();
    isApplied = states && states->ApplyItems(state);
  }
  node.ForEachDescendant<States>([&](States& states) { isApplied = isApplied || states.ApplyItems(state); });
  if (!isApplied) {
    LogError("No node near {0} has the state {1}", node.Name(), state);
  }
}

/// Sets the flags in the nearest ancestor that has them, or else in all descendants.
void Sample::SetFlags(Node& node, const std::string& flags) {
  std::istringstream stream(flags);
  for (std::string flag; stream >> flag;) {
    std::string name = flag.substr(0, flag.find('='));
    float value = flag == name ? 1 : std::stof(flag.substr(name.size() + 1));
    std::vector<Animator*> animators;
    for (Node* ancestor = &node; ancestor && animators.empty(); ancestor = ancestor->Parent()) {
      if (auto* animator = ancestor->Find<Animator>(); animator && animator->Has(name)) {
        animators.push_back(animator);
      }
    }
    if (animators.empty()) {
      node.ForEachDescendant<Animator>([&](Animator& animator) {
        if (animator.Has(name)) {
          animators.push_back(&animator);
        }
      });
    }
    if (animators.empty()) {
      LogError("No animator near {0} has the flag {1}", node.Name(), name);
    }
    for (Animator* animator : animators) {
      animator->Set(name, value);
    }
  }
}

}  // namespace client
