#pragma once

#include "configs_keeper.h"
#include "runtime/iui_controller.h"

namespace client {

using LegalPage = std::string data::LegalDocumentsConfig::*;

/// Returns the URL of a legal page. Returns an empty string if the URL is not known yet.
inline std::string GetLegalPageUrl(const ConfigsKeeper& configs, LegalPage page,
                                   std::string_view fallbackLanguage = "") {
  const data::LegalDocumentsConfig* documents = configs.GetLegalDocumentsConfig(fallbackLanguage);
  return documents ? documents->*page : "";
}

/// Opens a legal page, such as the privacy policy, in the browser. Returns false if its URL is not known yet.
///
///   OpenLegalPage(*_uiController, *_configsKeeper, &data::LegalDocumentsConfig::SupportLink);
inline bool OpenLegalPage(IUIController& uiController, const ConfigsKeeper& configs, LegalPage page,
                          std::string_view fallbackLanguage = "") {
  std::string url = GetLegalPageUrl(configs, page, fallbackLanguage);
  if (!url.empty()) {
    uiController.OpenUrl(url);
  }
  return !url.empty();
}

}  // namespace client
