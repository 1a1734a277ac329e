#include "technical_works_methods.h"

#include "data/technical_works.h"
#include "net/rest/connection_notice.h"
#include "net/rest/rest_service.h"

namespace client {

namespace {

constexpr double RetryDelay = 1;

/// Is there while it is needed, however that ends.
class Notice {
 public:
  explicit Notice(IConnectionNotice& notice) : _notice(notice) { _notice.Show(); }
  Notice(const Notice&) = delete;
  Notice& operator=(const Notice&) = delete;
  ~Notice() { _notice.Close(); }

 private:
  IConnectionNotice& _notice;
};

}  // namespace

Task<RequestResultOf<TechnicalWorksMethods::Works>> TechnicalWorksMethods::GetTechnicalWorksRequestResult(
    CancellationToken token) {
  return _rest->Get<Works>("/status", token);
}

Task<TechnicalWorksMethods::Works> TechnicalWorksMethods::GetTechnicalWorks(CancellationToken token) {
  auto result = co_await GetTechnicalWorksRequestResult(token);
  if (!result.Success()) {
    Notice notice(*_notice);
    while (!result.Success()) {
      co_await Delay(RetryDelay, token);
      result = co_await GetTechnicalWorksRequestResult(token);
    }
  }
  co_return std::move(result.Item);
}

}  // namespace client
