#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct TechnicalWorksDataResponse;
}  // namespace data

namespace client {

class IConnectionNotice;
class RestService;

/// Asks whether the service is being worked on.
class TechnicalWorksMethods : public Service {
 public:
  using Works = std::optional<data::TechnicalWorksDataResponse>;

  Task<RequestResultOf<Works>> GetTechnicalWorksRequestResult(CancellationToken token = {});

  /// Asks until there is an answer. Meanwhile the player sees that the connection is gone. None if nobody works.
  Task<Works> GetTechnicalWorks(CancellationToken token = {});

 private:
  Inject<RestService> _rest;
  InjectLater<IConnectionNotice> _notice;
};

}  // namespace client
