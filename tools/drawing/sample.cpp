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
  T* found = node.FindInTree<T>();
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
  int place = 0;
  stream >> id >> place;
  auto* leagueAndPlace = node.FindInTree<LeagueAndPlaceComponent>();
  if (leagueAndPlace && place > 0) {
    leagueAndPlace->SetLeagueAndPlace(id, place);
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

data::Card ParseCard(const std::string& name) {
  constexpr int ValueCount = 13;
  data::Card card{data::CardSuit::Clubs, data::CardValue::Two};
  for (int i = 0; i < 4 * ValueCount && ToText(card) != name; ++i) {
    card = {static_cast<data::CardSuit>(1 + i / ValueCount), static_cast<data::CardValue>(1 + i % ValueCount)};
  }
  return card;
}

void ShowCard(Node& node, const std::string& name) {
  data::Card card = ParseCard(name);
  if (auto* face = node.FindInTree<MeshCardDrawer>()) {
    face->SetValue(card);
  } else {
    FindNearest<ReleaseCardPreview>(node).SetCard(card);
  }
}

/// Sets the value of a text field, slider or label. In any other node, each label inside gets a part of `text`, which
/// is split at each |.
void SetText(Node& node, const std::string& text) {
  if (auto* field = node.Find<TextField>()) {
    field->SetText(text);
  } else if (auto* slider = node.Find<Slider>()) {
    slider->SetWithoutNotifying(std::stof(text));
  } else if (auto* label = node.Find<LocalizedText>()) {
    label->SetText(text);
  } else if (auto* plain = node.Find<Text>()) {
    plain->SetText(text);
  } else {
    std::istringstream parts(text);
    node.ForEachInTree<Text>([&parts](Text& child) {
      if (std::string part; std::getline(parts, part, '|')) {
        SetText(child.GetNode(), part);
      }
    });
  }
}

/// Returns the node at a path of ids and child indices, such as "statistics.1.value", or null if there is none.
Node* FindByPath(Node& root, const std::string& path) {
  Node* node = &root;
  std::istringstream steps(path);
  for (std::string step; node && std::getline(steps, step, '.');) {
    const std::vector<Node*>& children = node->Children();
    node = nullptr;
    if (std::isdigit(step[0])) {
      std::size_t index = std::stoul(step);
      node = index < children.size() ? children[index] : nullptr;
    }
    for (std::size_t i = 0; i < children.size() && !node; ++i) {
      node = children[i]->FindInTree(step);
    }
  }
  return node;
}

/// Returns the nearest ancestor's animator that has this flag, or else all animators in descendants that have it.
std::vector<Animator*> FindAnimators(Node& node, const std::string& flag) {
  for (Node* ancestor = &node; ancestor; ancestor = ancestor->Parent()) {
    auto* animator = ancestor->Find<Animator>();
    if (animator && animator->Has(flag)) {
      return {animator};
    }
  }
  std::vector<Animator*> animators;
  node.ForEachInTree<Animator>([&](Animator& animator) {
    if (animator.Has(flag)) {
      animators.push_back(&animator);
    }
  });
  return animators;
}

/// Gives each player without an avatar a different one.
void ShowFaces(Node& page) {
  constexpr std::size_t FaceCount = 16;
  std::set<Sprite> faces;
  int playerId = 0;
  page.ForEachInTree<AvatarComponent>([&](AvatarComponent& avatar) {
    Picture& animal = *avatar.GetNode().FindInTree("animal")->Find<Picture>();
    if (animal.GetPicture() || !avatar.GetNode().IsShown()) {
      return;
    }
    bool isNewFace = false;
    while (!isNewFace) {
      ++playerId;
      avatar.SetOwner(playerId);
      isNewFace = faces.insert(animal.GetPicture()).second;
    }
    if (faces.size() == FaceCount) {
      faces.clear();
    }
  });
}

void ShowTab(Node& node, int index) {
  if (auto* pager = node.Find<Pager>()) {
    pager->GoToPanel(index, 0);
  } else {
    FindNearest<TabsController>(node).SelectTab(index);
  }
}

/// Logs an error for each visible text that still contains a key or placeholder.
void ReportUnfilledPlaceholders(Node& page) {
  page.ForEachInTree<Text>([](Text& text) {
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
  std::map<List*, std::vector<Sample*>> lists = MoveIntoParents();
  for (const auto& [list, rows] : lists) {
    ShowRows(*list, rows);
  }
  for (Sample* sample : std::exchange(All, {})) {
    Node* node = sample->_for->empty() ? &sample->GetNode() : sample->Find(*sample->_for);
    if (node) {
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
    list->ForEachVisible<Component>([](Component& row, std::size_t) { row.GetNode().SetActive(true); });
  }
  page.GetStage().LayOut();
  ShowFaces(page);
  ReportUnfilledPlaceholders(page);
}

std::map<List*, std::vector<Sample*>> Sample::MoveIntoParents() {
  std::map<List*, std::vector<Sample*>> lists;
  for (Sample* sample : All) {
    Node* newParent = sample->_into->empty() ? nullptr : sample->Find(*sample->_into);
    if (!newParent) {
      continue;
    }
    sample->GetNode().SetParent(*newParent);
    if (auto* list = newParent->Find<List>()) {
      lists[list].push_back(sample);
      sample->GetNode().SetActive(false);  // until the list shows this row
    }
  }
  return lists;
}

void Sample::ShowRows(List& list, const std::vector<Sample*>& rows) {
  std::vector<std::size_t> headings;
  for (std::size_t i = 0; i < rows.size(); ++i) {
    if (rows[i]->_heading) {
      headings.push_back(i);
    }
  }
  auto showRow = [rows](std::size_t i) -> Component& {
    rows[i]->GetNode().SetActive(true);
    return *rows[i]->GetNode().Find<Component>();
  };
  list.ShowRows(rows.size(), showRow, 0, headings);
}

/// Finds a node by its path, starting with the nearest ancestor. Logs an error if there is no such node.
Node* Sample::Find(const std::string& path) const {
  for (Node* ancestor = &GetNode(); ancestor; ancestor = ancestor->Parent()) {
    if (Node* found = FindByPath(*ancestor, path)) {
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
  if (_tab >= 0) {
    ShowTab(node, _tab);
  }
  if (_scroll > 0) {
    FindNearest<ScrollView>(node).JumpTo(_scroll);
  }
  SetFlags(node, *_flags);
}

/// Adds a second, so that the timer still shows the full time.
void Sample::ShowTime(Node& node) const {
  std::int64_t end = _time->ServerTimestampSeconds() + _seconds + 1;
  if (auto* timer = node.FindInTree<CountdownTimer>()) {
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
  node.ForEachInTree<States>([&](States& states) {
    if (!isApplied) {
      isApplied = states.ApplyItems(state);
    }
  });
  if (!isApplied) {
    LogError("No node near {0} has the state {1}", node.Name(), state);
  }
}

void Sample::SetFlags(Node& node, const std::string& flags) {
  std::istringstream stream(flags);
  for (std::string flag; stream >> flag;) {
    std::size_t separator = flag.find('=');
    bool hasValue = separator != std::string::npos;
    std::string name = flag.substr(0, separator);
    float value = hasValue ? std::stof(flag.substr(separator + 1)) : 1;
    std::vector<Animator*> animators = FindAnimators(node, name);
    if (animators.empty()) {
      LogError("No animator near {0} has the flag {1}", node.Name(), name);
    }
    for (Animator* animator : animators) {
      animator->Set(name, value);
    }
  }
}

}  // namespace client
