/*
 * Asks the status endpoint for maintenance data, and can keep asking until an answer arrives. The
 * first attempt runs without a notice. Only after a failure is the notice opened, for as long as
 * the retries last.
 */
#include "technical_works_methods.h"

#include "data/technical_works.h"
#include "net/rest/connection_notice.h"
#include "net/rest/rest_service.h"
#include "util/task_helper.h"

namespace client {

namespace {

/// Shows a notice, and closes it at the end of the scope.
class NoticeScope {
 public:
  explicit NoticeScope(IConnectionNotice& notice) : _notice(notice) { _notice.Show(); }
  // A copy would close the same notice a second time.
  NoticeScope(const NoticeScope&) = delete;
  NoticeScope& operator=(const NoticeScope&) = delete;
  ~NoticeScope() { _notice.Close(); }

 private:
  IConnectionNotice& _notice;
};

}  // namespace

Task<RequestResultOf<TechnicalWorksMethods::Maintenance>> TechnicalWorksMethods::GetTechnicalWorksRequestResult(
    CancellationToken token) {
  return _rest->Get<Maintenance>("/status", token);
}

Task<TechnicalWorksMethods::Maintenance> TechnicalWorksMethods::GetTechnicalWorks(CancellationToken token) {
  auto result = co_await GetTechnicalWorksRequestResult(token);
  if (!result.Success()) {
    // The destructor also runs if the retries end with an exception, so the notice does not
    // outlive them.
    NoticeScope visibleNotice(*_connectionNotice);
    result = co_await RetryUntilSuccess(*this, [=, this] { return GetTechnicalWorksRequestResult(token); }, token);
  }
  co_return std::move(result.Item);
}

}  // namespace client
