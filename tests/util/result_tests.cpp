/*
 * Follows the result of a request on its way to the player: the status and error become an
 * operation result with a key and a message, and an item is available only after success. The last
 * test reads a forbid response from JSON, where an unknown reason must fail instead of passing as
 * no reason.
 */
#include <gtest/gtest.h>

#include "util/operation_result.h"
#include "util/request_result.h"
#include "util/result_keys.h"

namespace client {

TEST(Results, MapToMessagesForThePlayer) {
  const data::ErrorResponse notEnoughChips{ResultKeys::PlayerNotEnoughChips, "5 missing"};
  RequestResult late = RequestResult::CreateTimeout();
  late.Error = notEnoughChips;
  // A timeout and a server error share one key, and the timeout drops the error it was given. A
  // bad request and even a success keep the key and message of their error.
  const struct {
    RequestResult call;
    std::string expectedText;
  } cases[] = {
      {late, "Success: False, Key: server_error, Message: "},
      {RequestResult::CreateServerError(), "Success: False, Key: server_error, Message: "},
      {RequestResult::CreateBadRequest(notEnoughChips),
       "Success: False, Key: player_not_enough_chips, Message: 5 missing"},
      {{.Status = RequestStatus::Success, .Error = notEnoughChips},
       "Success: True, Key: player_not_enough_chips, Message: 5 missing"},
      {RequestResult::CreatePlayerForbidden({}), "Success: False, Key: , Message: "},
  };
  for (const auto& [call, expectedText] : cases) {
    EXPECT_EQ(ToOperationResult(call).ToText(), expectedText);
  }
}

TEST(Results, HaveAnItemOnlyAfterSuccess) {
  auto chips = RequestResultOf<int>::CreateSuccess(7);
  ASSERT_TRUE(chips.TryGetItem());
  EXPECT_EQ(*chips.TryGetItem(), 7);
  EXPECT_EQ(*ToOperationResult(chips).TryGetItem(), 7);

  // A result without an item type converts to one with it and keeps the forbid response.
  RequestResultOf<int> forbidden = RequestResult::CreatePlayerForbidden({.PlayerId = 5});
  EXPECT_FALSE(forbidden.TryGetItem());
  EXPECT_EQ(forbidden.Forbid->PlayerId, 5);
  EXPECT_FALSE(ToOperationResult(forbidden).TryGetItem());
}

TEST(Results, AForbidResponseWithAnUnknownReasonIsRejected) {
  auto read = [](std::string_view text) {
    return json::FromText<data::PlayerForbidResponse>(text, json::RestResponses);
  };
  auto ban = read(R"({"forbidReason":"ban","endDate":"2026-12-24T18:30:05Z","playerId":6000000000})");
  ASSERT_TRUE(ban) << ban.error;
  EXPECT_EQ(ban->ForbidReason, data::PlayerForbidReason::Ban);
  // This ID doesn't fit in 32 bits.
  EXPECT_EQ(ban->PlayerId, 6'000'000'000);
  EXPECT_FALSE(read(R"({"forbidReason":"Weather"})"));
  // A missing reason is accepted and leaves the field empty, unlike an unknown one.
  EXPECT_FALSE(read("{}")->ForbidReason);
}

}  // namespace client
