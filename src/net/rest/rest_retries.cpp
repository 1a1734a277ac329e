// How often the server is asked, and what is said again when an answer is lost or comes too late.

#include <algorithm>
#include <cmath>

#include "engine/core/log.h"
#include "rest_http_client.h"
#include "rest_service.h"
#include "url.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

/// Ever longer, so that a server in trouble has less to do.
double RestService::Failures::Pause() const {
  constexpr double Shortest = 0.5;
  constexpr int MostDoublings = 3;
  return std::ldexp(Shortest, std::min(count - 1, MostDoublings));
}

/// Those of the last time count only if it is asked again soon, as lists do until they are loaded. A player who asks
/// again when the toast is about to go hears of it again.
int RestService::CountFailures(const std::string& question) {
  constexpr double Soon = 3.5;
  constexpr double ToastTime = 1.5;
  double now = Loop::Current().RealTime.Now();
  std::erase_if(_failures, [now](const auto& each) { return now - each.second.last > each.second.Pause() + Soon; });
  auto found = _failures.find(question);
  if (found == _failures.end()) {
    return 0;
  }
  if (found->second.told && now - *found->second.told > ToastTime) {
    found->second.told.reset();
  }
  return found->second.count;
}

Task<> RestService::WaitAfterFailures(std::string question, CancellationToken token) {
  const Failures& failures = _failures.at(question);
  double left = failures.last + failures.Pause() - Loop::Current().RealTime.Now();
  if (left > 0) {
    co_await SafeDelay(left, token);
  }
}

/// An old answer would undo what the player has been shown since.
Task<RestAnswer> RestService::AskUntilNew(RestRequest request, CancellationToken token) {
  constexpr int MostQuestions = 10;
  for (int questions = 1;; ++questions) {
    int changes = _changes;
    RestAnswer answer = co_await _http->Send(request, token);
    if (!answer.result.Success() || changes == _changes || questions == MostQuestions) {
      co_return answer;
    }
  }
}

/// What the player is told has to be true, so this ends when it is known.
Task<RestAnswer> RestService::ChangeUntilKnown(RestCall call, RestRequest request) {
  int changes = call.isUnseen ? 0 : 1;
  _changes += changes;
  RestAnswer answer = co_await Change(call, request);
  if (Has(call.doneKeys, answer.result)) {
    answer = {RequestResult::CreateSuccess(), ""};
  }
  _changes += changes;
  if (answer.result.MayBeDone) {
    LogWarning("Nobody knows what has come of {0}", ForLog(request.url));
    if (!call.isUnseen) {
      ChangeLost.Raise();
    }
  }
  co_return answer;
}

/// Who does the same again after an error may have paid for it already.
Task<RestAnswer> RestService::Change(RestCall call, RestRequest request) {
  constexpr double Memory = 120;  // in seconds; after that he may well want it twice
  std::string deed =
      std::to_string(call.player) + ' ' + request.url + ' ' + request.body.value_or("") + ' ' + call.shown;
  std::string photo;
  for (const net::FormPart& part : request.form) {
    photo += std::to_string(std::hash<std::string>()(part.bytes)) + ' ';
  }
  double now = Loop::Current().RealTime.Now();
  std::erase_if(_lostDeeds, [now](const auto& each) { return now - each.second.time > Memory; });
  RestAnswer answer;
  auto lost = _lostDeeds.extract(deed);
  bool isAgain = lost && lost.mapped().photo == photo;  // the search for another one would find this one, too
  if (isAgain) {
    call.find = lost.mapped().find;  // which knows what was there before the first try
    answer.result = RequestResult::CreateTimeout();
    answer.result.MayBeDone = true;
    answer = co_await LookUntilKnown(call, request, std::move(answer));
  }
  if (!isAgain || answer.result.IsRefusal()) {
    answer = co_await Transfer(request, call.mayNeedCaptcha, {});
    Read(call, answer);
    answer = co_await LookUntilKnown(call, request, std::move(answer));
  }
  if (answer.result.MayBeDone && call.find) {
    _lostDeeds[deed] = {call.find, Loop::Current().RealTime.Now(), photo};
  }
  co_return answer;
}

Task<RestAnswer> RestService::LookUntilKnown(RestCall call, RestRequest request, RestAnswer answer) {
  constexpr double Pause = 1;
  constexpr int MostTries = 4;
  for (int tries = 1; answer.result.MayBeDone && tries < MostTries; ++tries) {
    co_await Delay(Pause);
    if (IsOver(call)) {
      break;  // the next player would look for it among his own
    }
    RestAnswer next;
    if (call.find) {
      next.result = co_await call.find(call.item);
    } else {
      next = co_await _http->Send(request);
      Read(call, next);
    }
    // A search that is refused itself, as by a proxy, has found out nothing.
    bool isKnown = !call.find || next.result.HasError(NotDone().Error->Key) ||
                   next.result.HasError(ResultKeys::PlayerAlreadyInRoom);
    if (next.result.Success() || (next.result.IsRefusal() && isKnown)) {
      answer = std::move(next);
    }
  }
  co_return answer;
}

/// An older wish that is said again must not have the last word, nor hold up what nobody wants any more.
Task<RestAnswer> RestService::WishInTurn(RestCall call, RestRequest request) {
  std::string matter = call.matter.empty() ? call.url.substr(0, call.url.find('?')) : call.matter;
  matter += ' ' + std::to_string(call.player);
  struct Turn {
    std::set<std::pair<std::string, int>>& wishes;
    std::set<std::pair<std::string, int>>::iterator own;
    ~Turn() { wishes.erase(own); }
  } turn{_wishes, _wishes.emplace(matter, ++_lastWish).first};
  auto isAlike = [&](auto other) { return other != _wishes.end() && other->first == matter; };
  while (turn.own != _wishes.begin() && isAlike(std::prev(turn.own))) {
    if (!call.matter.empty() && isAlike(std::next(turn.own))) {
      co_return {RequestResult::CreateCancelled(), ""};
    }
    co_await NextFrame();
  }
  co_return co_await ChangeUntilKnown(std::move(call), std::move(request));
}

}  // namespace client
