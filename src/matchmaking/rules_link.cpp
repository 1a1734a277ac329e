/*
 * Shows the link to the rules only if its URL is known, and opens that page on a click.
 */
#include "rules_link.h"

#include "data/configs.h"
#include "runtime/iplayer_storage_service.h"
#include "services/configs/legal_pages.h"

namespace client {

namespace {

constexpr LegalPage Rules = &data::LegalDocumentsConfig::SettingsRulesLink;

}  // namespace

void RulesLink::OnCreate() {
  bool isUrlKnown = !GetLegalPageUrl(*_configsKeeper, Rules).empty();
  bool isNewcomer = !_playerStorage->PlayerSave().UsedReadyButton;
  // Without the newcomer restriction, a known URL is enough. The check runs only on creation.
  GetNode().SetActive(isUrlKnown && (isNewcomer || !_isForNewcomers));
}

void RulesLink::OnClick(const Pointer&) { OpenLegalPage(*_uiController, *_configsKeeper, Rules); }

}  // namespace client
