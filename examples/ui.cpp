// How to use engine/ui: a service that loads data, and two views that show it. Their templates are in examples/ui.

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
    co_await core::Delay(0.1);  // a real service would send a request to the server
    co_return std::vector<Table>{{1, 500, 2, "36 cards"}, {2, 500, 0, "52 cards, transfer"}, {3, 5000, 1, "24 cards"}};
  }

  Task<bool> Join(Table table) {
    co_await core::Delay(0.1);
    co_return table.freeSeats > 0;
  }
};

/// A row of the list, which shows one table.
class TableRow : public Component {
 public:
  TableRow() { _join->Clicked.Add(this, &TableRow::Join); }

  void Show(const Table& table) {
    _table = table;
    _bet->SetText(std::to_string(table.bet));
    _rules->SetText(table.rules);
    _join->SetInteractable(table.freeSeats > 0 && table.id != _joiningTableId);
  }

 private:
  Task<> Join() {
    Table table = _table;
    _joiningTableId = table.id;
    Show(table);
    bool hasJoined = co_await _lobby->Join(table);
    std::cout << (hasJoined ? "You play for " : "No seat is left for ") << table.bet << '\n';
    _joiningTableId = 0;
    Show(_table);  // may be another table by now, because the list reuses its rows
  }

  Table _table;
  int _joiningTableId = 0;
  Inject<LobbyService> _lobby;

  // These find their parts in table_row.xml by id.
  Child<Text> _bet{"bet"};
  Child<Text> _rules{"rules"};
  Child<Button> _join{"join"};
};

/// Shows all tables, and reloads them periodically.
class LobbyDialog : public Component {
 public:
  LobbyDialog() { _close->Clicked.Add(this, &LobbyDialog::Close); }

  void OnStart() override {
    _animator->Set("Open", true);
    Start(RefreshPeriodically());
  }

 private:
  Task<> RefreshPeriodically() {
    for (;;) {  // until the dialog is destroyed
      _tables->Show<TableRow>(co_await _lobby->LoadTables());
      co_await core::Delay(_refreshSeconds);
    }
  }

  Task<> Close() {
    co_await _animator->Set("Open", false);  // waits for the end of the animation
    std::cout << "The dialog closes\n";
    Destroy();
  }

  Inject<LobbyService> _lobby;
  Child<Animator> _animator{"animator"};
  Child<List> _tables{"tables"};
  Child<Button> _close{"close"};
  Setting<float> _refreshSeconds{"refreshSeconds", 5};  // an attribute in lobby_dialog.xml, or else 5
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
  app->Get<draw::Fonts>().AddFamily({{"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600},
                                     {"/usr/share/fonts/truetype/manrope/Manrope-ExtraBold.ttf", 800}});
  Stage& stage = app->Get<Stage>();
  stage.Resize({1080, 1920});
  Make<LobbyDialog>(*app);

  auto tap = [&](Point position) {
    stage.GetPointerInput().Press(position);
    stage.GetPointerInput().Release(position);
    for (int frame = 0; frame < 60; ++frame) {
      loop.Step(1 / 60.0);
    }
  };
  tap({0, 0});       // hits nothing, but gives the tables time to load
  tap({900, 500});   // Join in the first row
  tap({900, 700});   // Join in the second row, which is disabled because the table is full
  tap({540, 1600});  // Close
}
