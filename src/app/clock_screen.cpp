/*
 * Asks the service for its time over HTTP and shows it as a UTC time of day.
 */
#include "clock_screen.h"

#include <fmt/chrono.h>

#include "engine/json/json.h"

namespace client {

namespace {

struct CurrentTime {
  std::int64_t Timestamp = 0;

  JSON(Timestamp)
};

}  // namespace

Task<> ClockScreen::Ask() {
  _time->SetText("…");
  net::HttpAnswer answer = co_await _http->Send({.url = _service->url + "/api/v1/time/currentTime"});
  auto time = json::FromText<CurrentTime>(answer.body, json::RestAnswers);
  // Both the status and the body must be right. A timestamp of 3661 is then shown as 01:01:01.
  bool isAnswered = answer.status == 200 && time;
  _time->SetText(isAnswered ? fmt::format("{:%H:%M:%S}", fmt::gmtime(time->Timestamp)) : "no answer");
}

}  // namespace client
