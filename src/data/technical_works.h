#pragma once

#include "engine/json/json.h"

namespace data {

struct TechnicalWorksDataResponse {
  std::string Message;
  std::optional<std::int64_t> EndDate;  // in seconds

  JSON(Message, EndDate)
};

/// The maintenance status of the service.
struct TechnicalWorksStatusData {
  bool IsEnabled = false;
  std::optional<TechnicalWorksDataResponse> TechnicalWorksData;

  JSON(IsEnabled, TechnicalWorksData)
};

struct ServerTimeResponse {
  std::int64_t Timestamp = 0;  // in seconds

  JSON(Timestamp)
};

}  // namespace data
