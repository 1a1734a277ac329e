#pragma once

#include "configs_keeper.h"
#include "runtime/iui_controller.h"

namespace client {

/// Opens a page of the company in the browser. Tells whether its address is known yet.
///
///   OpenLegalPage(*_uiController, *_configsKeeper, &data::LegalDocumentsConfig::SupportLink);
inline bool OpenLegalPage(IUIController& uiController, const ConfigsKeeper& configs,
                          std::string data::LegalDocumentsConfig::* page, std::string_view otherLanguage = "") {
  const data::LegalDocumentsConfig* documents = configs.GetLegalDocumentsConfig(otherLanguage);
  if (documents) {
    uiController.OpenPage(documents->*page);
  }
  return documents;
}

}  // namespace client
