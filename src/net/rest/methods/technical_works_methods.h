#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct TechnicalWorksDataResponse;
}  // namespace data

namespace client {

class IConnectionNotice;
class RestService;

/// Checks whether the service is down for maintenance.
class TechnicalWorksMethods : public Service {
 public:
  using Maintenance = std::optional<data::TechnicalWorksDataResponse>;

  Task<RequestResultOf<Maintenance>> GetTechnicalWorksRequestResult(CancellationToken token = {});

  /// Retries until the server responds, and meanwhile shows a notice that it can't be reached. Returns std::nullopt if
  /// there is no maintenance.
  Task<Maintenance> GetTechnicalWorks(CancellationToken token = {});

 private:
  Inject<RestService> _rest;
  InjectLazy<IConnectionNotice> _connectionNotice;
};

}  // namespace client
