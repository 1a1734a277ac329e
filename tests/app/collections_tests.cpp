#include "app_test.h"
#include "players/badge/avatar_component.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

namespace {

class CollectionsAppTest : public AppTest {};

TEST_F(CollectionsAppTest, AHatIsBoughtAndWorn) {
  Start().WaitFor("Collections");
  visitor->Tap(visitor->Find("Collections"));
  visitor->WaitFor("Faces");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/collections-smiles.png");
  visitor->Tap(visitor->Find("Hats"));
  visitor->WaitFor("Sun hat");
  visitor->WaitForPictures();
  Node& card = visitor->Find("Sun hat");
  visitor->Tap(*card.FindAbove<Toggle>());
  visitor->Wait(0.3);
  visitor->SavePicture("pictures/collections-hats.png");
  visitor->Tap(*card.FindAbove<Toggle>()->GetNode().FindBelow("buy"));
  visitor->Wait(1);
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/collections-worn.png");
  EXPECT_EQ(visitor->Find("Sun hat").FindAbove<Toggle>()->GetNode().FindBelow("buy")->IsActive(), false);
  Node& balance = app->GetStage().Root().FindBelow<PlayerTicketsWidget>()->GetNode();
  EXPECT_EQ(balance.Find<Text>()->GetText(), "5");  // of ten
  visitor->Tap(visitor->Find("Phrases"));
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/collections-phrases.png");
  Start().WaitFor("Collections");
  EXPECT_EQ(app->GetStage().Root().FindBelow<AvatarComponent>()->HatId(), "hat-sun_hat");
}

}  // namespace

}  // namespace client
