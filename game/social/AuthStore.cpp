/*
 * Splits the sign-in record between two stores and joins it again. Save writes JSON under one
 * settings key, with the five fields of PROTECTED set to null, and puts their values into the
 * protected store; Load reads the JSON and fills those fields back in.
 */
#include "game/social/AuthStore.h"

#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/value/json/ModelTable.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr std::string_view AUTH_DATA_KEY = "AuthData";

/// They are null in the record. Earlier versions wrote them there, and that is still read.
constexpr struct {
  // The key is the field's name in the JSON, the secret its name in the protected store.
  const char *key, *secret;
  std::string AppleLoginInfo::* field;
} PROTECTED[] = {
    {"Jwt", "apple_jwt", &AppleLoginInfo::jwt},
    {"FallbackToken", "apple_fallback_token", &AppleLoginInfo::fallbackToken},
    {"FirstName", "apple_first_name", &AppleLoginInfo::firstName},
    {"LastName", "apple_last_name", &AppleLoginInfo::lastName},
    {"Email", "apple_email", &AppleLoginInfo::email},
};

}  // namespace

void AppleLoginInfo::Describe(ModelTable& table) {
  MODEL_FIELDS(table, userId, jwt, fallbackToken, firstName, lastName, email);
}
void FacebookLoginInfo::Describe(ModelTable& table) { MODEL_FIELDS(table, userId); }
void AuthData::Describe(ModelTable& table) { MODEL_FIELDS(table, version, apple, facebook, isLinking); }

AuthData AuthStore::Load() {
  const std::string text = The<KeyValueStore>().GetText(AUTH_DATA_KEY);
  AuthData data;
  try {
    // If parsing or conversion throws, data keeps its defaults, and the player starts as a guest.
    if (!text.empty()) data = As<AuthData>(Json::Parse(text));
  } catch (const JsonError& error) {
    // Not its message, which may quote a token.
    KQLog::LogWarning("Unable to deserialize auth data: " + error.Place());
  }
  if (!data.apple) return data;
  for (const auto& [key, secret, field] : PROTECTED) {
    std::string& value = *data.apple.*field;
    // A value still found in the record wins; the protected store fills only empty fields.
    if (value.empty()) value = The<ProtectedStore>().Get(secret);
  }
  return data;
}

bool AuthStore::Save(const AuthData& data) {
  Json record = ToJson(data);
  ProtectedStore& secrets = The<ProtectedStore>();
  bool areSecretsKept = true;
  for (const auto& [key, secret, field] : PROTECTED) {
    // ToJson has put the plain values into the record, so they must be overwritten before it is
    // written out.
    if (data.apple) record.Slot("Apple").Set(key, nullptr);
    // Without an Apple identity each value is empty, which deletes the secrets of an earlier one.
    const std::string value = data.apple ? *data.apple.*field : "";
    if (value == secrets.Get(secret)) continue;
    // The &= doesn't short-circuit: after one failed write the remaining secrets are still tried.
    areSecretsKept &= value.empty() ? secrets.Delete(secret) : secrets.Set(secret, value);
  }
  KeyValueStore& settings = The<KeyValueStore>();
  settings.SetText(AUTH_DATA_KEY, record.Write());
  // Save stands first in the condition so that the settings are written even when a secret wasn't
  // kept.
  if (settings.Save() == SaveOutcome::Saved && areSecretsKept) return true;
  KQLog::LogWarning("Unable to persist Apple info: " +
                    (areSecretsKept ? settings.SaveError() : "the protected store can't be written"));
  return false;
}

}  // namespace Velmora
