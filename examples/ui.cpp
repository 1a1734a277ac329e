// A dialog as one writes it: a service, two views, whose templates are in the folder ui, and their registration.

#include "engine/ui/ui.h"

#include <iostream>

using namespace ui;
using core::Inject;
using core::Task;

struct Table {
  int id = 0;
  int bet = 0;
  int freeSeats = 0;
  std::string rules;
};

class LobbyService : public core::Service {
 public:
  Task<std::vector<Table>> LoadTables() {
    co_await core::Delay(0.1);  // the server thinks
    co_return std::vector<Table>{
        {1, 500, 2, "36 cards"}, {2, 500, 0, "52 cards, transferring"}, {3, 5000, 1, "24 cards"}};
  }

  Task<bool> Join(Table table) {
    co_await core::Delay(0.1);
    co_return table.freeSeats > 0;
  }
};

/// One table in the list.
class TableRow : public Component {
 public:
  TableRow() { _join->Clicked.Add(this, &TableRow::Join); }

  void Show(const Table& table) {
    _table = table;
    _bet->SetText(std::to_string(table.bet));
    _rules->SetText(table.rules);
    _join->SetInteractable(table.freeSeats > 0 && table.id != _joining);
  }

 private:
  Task<> Join() {
    Table table = _table;
    _joining = table.id;
    Show(table);
    bool isIn = co_await _lobby->Join(table);
    std::cout << (isIn ? "You play for " : "No seat is left for ") << table.bet << '\n';
    _joining = 0;
    Show(_table);  // which may be another one by now, as the list uses its rows again
  }

  Table _table;
  int _joining = 0;
  Inject<LobbyService> _lobby;
  Child<Text> _bet{"bet"};
  Child<Text> _rules{"rules"};
  Child<Button> _join{"join"};
};

/// The tables that one can join now.
class LobbyDialog : public Component {
 public:
  LobbyDialog() { _close->Clicked.Add(this, &LobbyDialog::Close); }

  void OnStart() override {
    _animator->Set("Open", true);
    Start(KeepFresh());
  }

 private:
  Task<> KeepFresh() {
    for (;;) {  // until the dialog ends
      _tables->Show<TableRow>(co_await _lobby->LoadTables());
      co_await core::Delay(_refreshSeconds);
    }
  }

  Task<> Close() {
    co_await _animator->Set("Open", false);
    std::cout << "The dialog closes\n";
    Destroy();
  }

  Inject<LobbyService> _lobby;
  Child<Animator> _animator{"animator"};
  Child<List> _tables{"tables"};
  Child<Button> _close{"close"};
  Setting<float> _refreshSeconds{"refreshSeconds", 5};
};

void InstallLobby(core::Scope& scope) {
  scope.Singleton<LobbyService>();
  RegisterViews<LobbyDialog, TableRow>(scope);
}

int main() {
  core::Loop loop;
  auto app = core::Scope::Create("app", [](core::Scope& app) {
    InstallUi(app, {"source/examples/ui"});
    InstallLobby(app);
  });
  app->Get<draw::Fonts>().Add({{"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600},
                               {"/usr/share/fonts/truetype/manrope/Manrope-ExtraBold.ttf", 800}});
  Stage& stage = app->Get<Stage>();
  stage.Resize({1080, 1920});
  Make<LobbyDialog>(*app);

  auto tap = [&](Point place) {
    stage.GetPointers().Press(place);
    stage.GetPointers().Release(place);
    for (int frame = 0; frame < 60; ++frame) {
      loop.Step(1 / 60.0);
    }
  };
  tap({0, 0});       // nothing is there yet
  tap({900, 500});   // Join in the first row
  tap({900, 700});   // and in the second, which has no seat
  tap({540, 1600});  // Close
}
