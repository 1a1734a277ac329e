/*
 * Stores named secrets in the desktop's keyring through blocking libsecret calls. Open first
 * checks over the session bus that the keyring answers, then unlocks it if allowed. Read and Write
 * don't repeat that check. An item is found by two attributes, its owner and its key. The blocking
 * calls share one cancellable, through which Cancel ends them from another thread.
 */
#include "keyring.h"

#include <libsecret/secret.h>

#include <stdexcept>

#include "session_bus.h"

namespace device {

namespace {

constexpr const char* KeyringLabel = "Quarn";     // what the user sees in the keyring, for both games
constexpr const char* OwnerAttribute = "folder";  // older installations use the path of their folder
constexpr const char* KeyAttribute = "key";

// With SECRET_SCHEMA_NONE, searches also match the schema name, so renaming it would make stored
// secrets impossible to find.
const SecretSchema Schema = {
    .name = "client.secret",
    .flags = SECRET_SCHEMA_NONE,
    .attributes = {{OwnerAttribute, SECRET_SCHEMA_ATTRIBUTE_STRING}, {KeyAttribute, SECRET_SCHEMA_ATTRIBUTE_STRING}}};

constexpr SessionBusService KeyringService{"org.freedesktop.secrets", "/org/freedesktop/secrets",
                                           "org.freedesktop.Secret.Service"};

/// The message does not contain the secret.
void ThrowIfFailed(GError* error) {
  if (error) {
    std::string message = error->message;
    g_error_free(error);
    throw std::runtime_error("Keyring error: " + message);
  }
}

}  // namespace

// Copies of a Keyring share this object, so Cancel on one copy also ends the calls of the others.
Keyring::Keyring() : _cancellation(g_cancellable_new(), g_object_unref) {}

void Keyring::Cancel() { g_cancellable_cancel(_cancellation.get()); }

void Keyring::Connect() const {
  secret_service_disconnect();  // the old connection fails if the keyring has restarted
  // If the keyring doesn't respond, libsecret would wait for almost a minute, but CallSessionBus soon gives up.
  bool isResponding =
      CallSessionBus(KeyringService, "ReadAlias", g_variant_new("(s)", SECRET_COLLECTION_DEFAULT), _cancellation.get());
  if (!isResponding) {
    throw std::runtime_error("The keyring does not respond");
  }
}

bool Keyring::Open(bool canAskForPassword) const {
  Connect();
  GError* error = nullptr;
  SecretService* service = secret_service_get_sync(SECRET_SERVICE_NONE, _cancellation.get(), &error);
  ThrowIfFailed(error);
  // No error is collected here. Without a default keyring the pointer is null, and Open returns
  // false as if it were locked.
  SecretCollection* keyring = secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT,
                                                               SECRET_COLLECTION_NONE, _cancellation.get(), nullptr);
  bool isUnlocked = keyring && !secret_collection_get_locked(keyring);
  if (keyring && !isUnlocked && canAskForPassword) {
    GList keyrings{.data = keyring, .next = nullptr, .prev = nullptr};
    // The result is the number of keyrings unlocked: 1 is success, while a dismissed request or an
    // error gives no more than 0.
    isUnlocked = secret_service_unlock_sync(service, &keyrings, _cancellation.get(), nullptr, nullptr) > 0;
  }
  g_clear_object(&keyring);
  g_object_unref(service);
  return isUnlocked;
}

std::optional<Keyring::Secrets> Keyring::Read(const std::string& owner, bool canAskForPassword) const {
  // Without SECRET_SEARCH_ALL, the search would return a single item instead of all that the owner
  // has.
  auto flags = static_cast<SecretSearchFlags>(SECRET_SEARCH_ALL | (canAskForPassword ? SECRET_SEARCH_UNLOCK : 0));
  GError* error = nullptr;
  std::unique_ptr<GList, void (*)(GList*)> items(
      secret_password_search_sync(&Schema, flags, _cancellation.get(), &error, OwnerAttribute, owner.c_str(), nullptr),
      [](GList* list) { g_list_free_full(list, g_object_unref); });
  ThrowIfFailed(error);
  Secrets secrets;
  for (GList* node = items.get(); node; node = node->next) {
    auto* item = static_cast<SecretRetrievable*>(node->data);
    SecretValue* value = secret_retrievable_retrieve_secret_sync(item, _cancellation.get(), nullptr);
    if (!value) {
      // One unreadable item discards the whole result, so the caller can't mistake a partial map
      // for a full one. An owner without items gets an empty map instead.
      return std::nullopt;  // it is still locked
    }
    GHashTable* attributes = secret_retrievable_get_attributes(item);
    secrets[static_cast<const char*>(g_hash_table_lookup(attributes, KeyAttribute))] = secret_value_get_text(value);
    g_hash_table_unref(attributes);
    secret_value_unref(value);
  }
  return secrets;
}

void Keyring::Write(const std::string& owner, const std::string& key, const std::string& value) const {
  GError* error = nullptr;
  if (value.empty()) {
    // Deleting a secret that doesn't exist sets no error, so it doesn't throw.
    secret_password_clear_sync(&Schema, _cancellation.get(), &error, OwnerAttribute, owner.c_str(), KeyAttribute,
                               key.c_str(), nullptr);
  } else {
    // An existing item with the same owner and key is updated, not duplicated.
    secret_password_store_sync(&Schema, SECRET_COLLECTION_DEFAULT, KeyringLabel, value.c_str(), _cancellation.get(),
                               &error, OwnerAttribute, owner.c_str(), KeyAttribute, key.c_str(), nullptr);
  }
  ThrowIfFailed(error);
}

}  // namespace device
