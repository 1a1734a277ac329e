#pragma once

#include <map>
#include <set>

#include "rest_caller.h"

namespace draw {
class Picture;
}  // namespace draw

namespace client {

class AppRuntimeConfig;
class IApplicationServices;
class ICaptcha;
class ILogPriorities;
class IUIController;
class RestHttpClient;
class TimeService;
struct RestAnswer;
struct RestRequest;

/// Calls the API on the server that has been chosen. Whatever is no success is dealt with here, once for all callers: a
/// toast, the ban screen or the logout, and a line in the log.
class RestService : public Service, public RestCaller {
 public:
  /// Asks all servers of the build and takes the first that answers, else the first of all.
  Task<> ChooseHost(CancellationToken token = {});
  Event<std::string> HostChosen;

  const std::string& Host() const { return _host; }  // empty until one is chosen
  std::string HostUrl() const { return "https://" + _host; }
  std::string ApiUrl() const;

  // Those of the first server of the build, whichever was chosen.
  std::string MainHost() const;
  std::string MainApiUrl() const;

  /// Sends what somebody else has put together, for a player. A call below the API throws std::logic_error while no
  /// server is chosen.
  Task<RequestResult> Send(RestCall call, std::string authorization, CancellationToken token);

  // Calls of an earlier player end as cancelled, and nothing comes of their answers.
  int Player() const { return _player; }
  void ChangePlayer() { ++_player; }

  /// Something has changed at the server: answers to questions that were asked before are too old.
  void CountChange() { ++_changes; }

  /// It is not known what has come of a change, as no answer has come however often it was asked for.
  Event<> ChangeLost;

  /// What lies at an address, from any server. Nobody but the caller is told if it does not come.
  Task<RestAnswer> Download(std::string url, CancellationToken token = {});

  /// The picture at an address, also if the line fails for a while. None if it does not come or is no picture.
  Task<std::shared_ptr<const draw::Picture>> GetTexture(std::string url, CancellationToken token = {});

 protected:
  Task<RequestResult> Send(RestCall call, CancellationToken token) override { return Send(std::move(call), "", token); }

 private:
  struct Choice;

  bool IsOver(const RestCall& call) const { return call.player != 0 && call.player != _player; }
  Task<> Try(std::string host, double delay, std::shared_ptr<Choice> choice, CancellationToken token);
  Task<RestAnswer> Transfer(RestRequest request, bool mayNeedCaptcha, CancellationToken token);
  static void Read(const RestCall& call, RestAnswer& answer);
  static bool Has(const std::vector<std::string_view>& keys, const RequestResult& result);
  void HandleError(const RequestResult& result, const RestCall& call, int failuresBefore, bool isAwaited);
  bool NoteFailure(const RequestResult& result, const std::string& question, int failuresBefore, bool isAwaited);
  void ShowResultPopup(const RequestResult& result);
  void LogResponse(const RestCall& call, std::size_t bodySize, const RequestResult& result) const;

  // What is said again: rest_retries.cpp.
  struct Failures {
    int count = 0;
    double last = 0;
    std::optional<double> told;  // when the player was
    double Pause() const;
  };
  int CountFailures(const std::string& question);
  Task<> WaitAfterFailures(std::string question, CancellationToken token);
  Task<RestAnswer> AskUntilNew(RestRequest request, CancellationToken token);
  Task<RestAnswer> ChangeUntilKnown(RestCall call, RestRequest request);
  Task<RestAnswer> Change(RestCall call, RestRequest request);
  Task<RestAnswer> LookUntilKnown(RestCall call, RestRequest request, RestAnswer answer);
  Task<RestAnswer> WishInTurn(RestCall call, RestRequest request);

  Inject<AppRuntimeConfig> _config;
  Inject<RestHttpClient> _http;
  Inject<TimeService> _time;
  InjectLater<IApplicationServices> _application;
  InjectLater<IUIController> _ui;
  InjectLater<ICaptcha> _captcha;
  InjectLater<ILogPriorities> _logPriorities;
  std::string _host;
  int _player = 1;  // grows with each
  int _changes = 0;
  std::map<std::string, Failures> _failures;      // of questions that somebody may ask again
  std::set<std::pair<std::string, int>> _wishes;  // what they are about: of each the first is on its way, others wait
  int _lastWish = 0;
  struct LostDeed {
    decltype(RestCall::find) find;
    double time;
    std::string photo;
  };
  std::map<std::string, LostDeed> _lostDeeds;  // of which nobody knows whether they are done, by what was sent
};

}  // namespace client
