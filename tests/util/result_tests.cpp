#include <gtest/gtest.h>

#include "util/operation_result.h"
#include "util/request_result.h"
#include "util/result_keys.h"

namespace client {

TEST(Results, WhatThePlayerIsToldOfACall) {
  const data::ErrorResponse poor{ResultKeys::PlayerNotEnoughChips, "5 missing"};
  RequestResult late = RequestResult::CreateTimeout();
  late.Error = poor;
  const struct {
    RequestResult call;
    std::string told;
  } cases[] = {
      {late, "Success: False, Key: server_error, Message: "},
      {RequestResult::CreateServerError(), "Success: False, Key: server_error, Message: "},
      {RequestResult::CreateBadRequest(poor), "Success: False, Key: player_not_enough_chips, Message: 5 missing"},
      {{.Status = RequestStatus::Success, .Error = poor},
       "Success: True, Key: player_not_enough_chips, Message: 5 missing"},
      {RequestResult::CreatePlayerForbidden({}), "Success: False, Key: , Message: "},
  };
  for (const auto& [call, told] : cases) {
    EXPECT_EQ(ToOperationResult(call).ToText(), told);
  }
}

TEST(Results, ItemIsThereOnlyAfterSuccess) {
  auto chips = RequestResultOf<int>::CreateSuccess(7);
  ASSERT_TRUE(chips.TryGetItem());
  EXPECT_EQ(*chips.TryGetItem(), 7);
  EXPECT_EQ(*ToOperationResult(chips).TryGetItem(), 7);

  RequestResultOf<int> forbidden = RequestResult::CreatePlayerForbidden({.PlayerId = 5});
  EXPECT_FALSE(forbidden.TryGetItem());
  EXPECT_EQ(forbidden.Forbid->PlayerId, 5);
  EXPECT_FALSE(ToOperationResult(forbidden).TryGetItem());
}

TEST(Results, ForbidAnswerOfAnUnknownReasonIsNone) {
  auto read = [](std::string_view text) { return json::FromText<data::PlayerForbidResponse>(text, json::RestAnswers); };
  auto ban = read(R"({"forbidReason":"ban","endDate":"2026-12-24T18:30:05Z","playerId":6000000000})");
  ASSERT_TRUE(ban) << ban.error;
  EXPECT_EQ(ban->ForbidReason, data::PlayerForbidReason::Ban);
  EXPECT_EQ(ban->PlayerId, 6'000'000'000);
  EXPECT_FALSE(read(R"({"forbidReason":"Weather"})"));
  EXPECT_FALSE(read("{}")->ForbidReason);
}

}  // namespace client
