#pragma once

#include "configs_keeper.h"
#include "engine/device/system.h"

namespace client {

/// Opens a page of the company in the browser. Tells whether its address is known yet.
///
///   OpenLegalPage(*_configsKeeper, &data::LegalDocumentsConfig::SupportLink);
inline bool OpenLegalPage(const ConfigsKeeper& configs, std::string data::LegalDocumentsConfig::* page,
                          std::string_view otherLanguage = "") {
  const data::LegalDocumentsConfig* documents = configs.GetLegalDocumentsConfig(otherLanguage);
  if (documents) {
    device::OpenUrl(documents->*page);
  }
  return documents;
}

}  // namespace client
