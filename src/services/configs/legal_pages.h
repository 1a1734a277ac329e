#pragma once

#include "configs_keeper.h"
#include "runtime/iui_controller.h"

namespace client {

using LegalPage = std::string data::LegalDocumentsConfig::*;

/// The address of a page of the company, or an empty one as long as nobody knows it.
inline std::string FindLegalPage(const ConfigsKeeper& configs, LegalPage page, std::string_view otherLanguage = "") {
  const data::LegalDocumentsConfig* documents = configs.GetLegalDocumentsConfig(otherLanguage);
  return documents ? documents->*page : "";
}

/// Opens such a page in the browser. Tells whether its address is known.
///
///   OpenLegalPage(*_uiController, *_configsKeeper, &data::LegalDocumentsConfig::SupportLink);
inline bool OpenLegalPage(IUIController& uiController, const ConfigsKeeper& configs, LegalPage page,
                          std::string_view otherLanguage = "") {
  std::string address = FindLegalPage(configs, page, otherLanguage);
  if (!address.empty()) {
    uiController.OpenPage(address);
  }
  return !address.empty();
}

}  // namespace client
