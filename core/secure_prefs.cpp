/*
 * Keeps key-value pairs in the engine's store with both sides enciphered. A text becomes the
 * Base64 of the salt followed by its DES-CBC body, under a key that PBKDF2 derives from password
 * and salt. Keys go through StoredKey, which must give the same text for the same key, and values
 * are read through ReadValue and TryDecrypt; the shared state caches the derived key, enciphered
 * keys and deciphered values. Initialize comes first, then Tidy, which fills the caches, then
 * reads and writes. TryEncrypt and TryDecrypt catch failures and answer nullopt.
 */
#include "core/secure_prefs.h"

#include <openssl/evp.h>

#include <memory>
#include <optional>
#include <set>
#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/numbers.h"
#include "core/build_settings.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored_keys.h"
#include "engine/store.h"

namespace QV {
namespace {

using Bytes = std::vector<unsigned char>;
constexpr int kIterations = 555;
constexpr std::size_t kBlock = 8;

// Initialize replaces it whole, so no cache outlives the password it was made with; keys given to
// Protect are forgotten as well, so Protect comes after it.
struct State {
  std::string password = Build::kFallbackPassword, salt = Build::kFallbackSalt;
  bool initialised = false;
  bool reported_encrypt = false, reported_decrypt = false, reported_dropped = false;
  Bytes key_salt, key;                                      // the last derived key and what it came from
  std::unordered_map<std::string, std::string> enciphered;  // of texts used as keys
  struct Known {
    std::string stored, plain;
  };
  std::unordered_map<std::string, Known> known;  // by stored key: the value as last read or written
  std::set<std::string, std::less<>> unloaded;
} state;

void CheckPasswordSet() {
  if (!state.initialised) engine::Log("Set Your Own Password & Salt!!!");
}

const Bytes& DeriveKey(const Bytes& salt) {
  // Repeated calls with one salt reuse the last key and spare the 555 rounds. The reference points
  // into state, and its bytes hold until another salt comes.
  if (!state.key.empty() && state.key_salt == salt) return state.key;
  // The salt also serves as the starting vector in Cipher, of which DES reads 8 bytes; a shorter
  // one would be read past its end.
  if (salt.size() < kBlock) throw std::runtime_error("the salt is shorter than 8 bytes");
  Bytes key(kBlock);
  if (PKCS5_PBKDF2_HMAC_SHA1(state.password.data(), static_cast<int>(state.password.size()), salt.data(),
                             static_cast<int>(salt.size()), kIterations, kBlock, key.data()) != 1)
    throw std::runtime_error("no key could be derived");
  state.key_salt = salt;
  return state.key = key;
}

// Single DES, which the library only offers as triple DES with three equal keys: the same bytes.
Bytes Cipher(bool encrypt, const Bytes& salt, const unsigned char* data, std::size_t size) {
  const Bytes& key = DeriveKey(salt);
  Bytes thrice;
  for (int i = 0; i < 3; ++i) thrice.insert(thrice.end(), key.begin(), key.end());
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                EVP_CIPHER_CTX_free);
  // Padding adds 1 to 8 bytes when enciphering: 5 bytes become 8, and 8 become 16. The spare room
  // covers that, and the resize below cuts it to what was written.
  Bytes out(size + 2 * kBlock);
  int length = 0, rest = 0;
  if (!context ||
      EVP_CipherInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, thrice.data(), salt.data(), encrypt) != 1 ||
      EVP_CipherUpdate(context.get(), out.data(), &length, data, static_cast<int>(size)) != 1 ||
      EVP_CipherFinal_ex(context.get(), out.data() + length, &rest) != 1)
    throw std::runtime_error(encrypt ? "the text could not be enciphered" : "the text could not be deciphered");
  out.resize(static_cast<std::size_t>(length + rest));
  return out;
}

std::string ToBase64(const Bytes& bytes) {
  // Four characters for each three bytes begun, and one for the zero that EVP_EncodeBlock appends:
  // 5 bytes need 4 * 2 + 1 = 9, and the resize leaves 8.
  std::string text(4 * ((bytes.size() + 2) / 3) + 1, '\0');
  text.resize(static_cast<std::size_t>(
      EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes.data(), static_cast<int>(bytes.size()))));
  return text;
}

Bytes FromBase64(std::string_view text) {
  if (text.empty() || text.size() % 4 != 0) throw std::runtime_error("not Base64");
  Bytes bytes(text.size() / 4 * 3);
  if (EVP_DecodeBlock(bytes.data(), reinterpret_cast<const unsigned char*>(text.data()),
                      static_cast<int>(text.size())) < 0)
    throw std::runtime_error("not Base64");
  // EVP_DecodeBlock counts padding as zero bytes, so one goes for each = at the end: "QQ=="
  // decodes to 3 bytes, of which 1 stays.
  for (std::size_t i = text.size(); i > text.size() - 2 && text[i - 1] == '='; --i) bytes.pop_back();
  return bytes;
}

std::optional<std::string> TryEncrypt(std::string_view plain) {
  try {
    // The salt goes in front, for TryDecrypt to read back; being the same on each call, it makes
    // equal texts encipher equally, which lookups by key need.
    Bytes out(state.salt.begin(), state.salt.end());
    const Bytes body = Cipher(true, out, reinterpret_cast<const unsigned char*>(plain.data()), plain.size());
    out.insert(out.end(), body.begin(), body.end());
    return ToBase64(out);
  } catch (const std::exception& e) {
    engine::Log(std::string("Encrypt Exception: ") + e.what());
    if (!std::exchange(state.reported_encrypt, true)) QVReliability::Report("ZSecurePrefs.Encrypt", e);
    return std::nullopt;
  }
}

// The same key is looked up many times; enciphering it is always the same text.
std::string StoredKey(std::string_view key) {
  const auto known = state.enciphered.find(std::string(key));
  if (known != state.enciphered.end()) return known->second;
  const auto text = TryEncrypt(key);
  // The key unchanged is the sign of failure that SetString looks for. It isn't cached, so the
  // next call tries again.
  if (!text) return std::string(key);
  return state.enciphered[std::string(key)] = *text;
}

std::optional<std::string> TryDecrypt(const std::string& stored) {
  try {
    const Bytes bytes = FromBase64(stored);
    const std::size_t prefix = state.salt.size();
    if (bytes.size() < prefix + kBlock) throw std::runtime_error("the stored text is too short");
    // Taken from the text, not from state: what was enciphered with another salt of the same
    // length still opens under the same password.
    const Bytes salt(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(prefix));
    const Bytes plain = Cipher(false, salt, bytes.data() + prefix, bytes.size() - prefix);
    return std::string(plain.begin(), plain.end());
  } catch (const std::exception& e) {
    if (!std::exchange(state.reported_decrypt, true)) QVReliability::Report("ZSecurePrefs.Decrypt", e);
    return std::nullopt;
  }
}

// Others keep plain text in the same file. Their keys have underscores, which Base64 has not.
bool InPlainText(std::string_view stored_key) { return stored_key.find('_') != std::string_view::npos; }

// A value that can't be read is taken from the copy kept of the file, when that still has it.
State::Known ReadValue(const std::string& stored_key, const std::string& stored) {
  if (stored.empty()) return {};
  if (const auto plain = TryDecrypt(stored)) return {stored, *plain};
  const auto before = engine::Store::Get().before(stored_key);
  const auto plain = before ? TryDecrypt(*before) : std::nullopt;
  // Unreadable in both places: the stored text itself stands in as the value, and caching it
  // spares a new attempt at each read.
  if (!plain) return {stored, stored};
  engine::Store::Get().set(stored_key, *before);
  return {*before, *plain};
}

}  // namespace

void ZSecurePrefs::Initialize(std::string_view password, std::string_view salt) {
  state = State{};
  state.password = password;
  state.salt = salt;
  state.initialised = true;
}

bool ZSecurePrefs::HasKey(std::string_view key) {
  CheckPasswordSet();
  return engine::Store::Get().has(StoredKey(key));
}

std::string ZSecurePrefs::GetString(std::string_view key, std::string_view fallback) {
  CheckPasswordSet();
  const std::string stored_key = StoredKey(key);
  const auto stored = engine::Store::Get().get(stored_key);
  if (!stored) return std::string(fallback);
  auto& known = state.known[stored_key];
  // A new entry has an empty stored text and so differs from whatever non-empty text is found,
  // which sends the first read to ReadValue.
  if (known.stored != *stored) known = ReadValue(stored_key, *stored);
  return known.plain;
}

int ZSecurePrefs::GetInt(std::string_view key, int fallback) {
  return Policy::ParseInt(GetString(key)).value_or(fallback);
}

float ZSecurePrefs::GetFloat(std::string_view key, float fallback) {
  std::string text = GetString(key);
  if (const auto value = Policy::ParseFloat(text)) return *value;
  Policy::ReplaceAll(text, ",", ".");  // written by a device with a decimal comma
  // A number with both marks is refused: "1,5" reads as 1.5, while "1.234,5" turns into "1.234.5"
  // with two points.
  if (text.find('.') != text.rfind('.')) return fallback;
  return Policy::ParseFloat(text).value_or(fallback);
}

void ZSecurePrefs::SetString(std::string_view key, std::string_view value) {
  if (Resetting || state.unloaded.contains(key)) return;
  CheckPasswordSet();
  const std::string stored_key = StoredKey(key);
  // When the key couldn't be enciphered the value isn't tried either, and the write is dropped
  // below.
  const auto stored_value = stored_key != key ? TryEncrypt(value) : std::nullopt;
  if (stored_value) {
    state.known[stored_key] = {*stored_value, std::string(value)};
    return engine::Store::Get().set(stored_key, *stored_value);
  }
  if (!std::exchange(state.reported_dropped, true))
    QVReliability::Report("ZSecurePrefs.SetString",
                          "encryption failed; write dropped for key \"" + std::string(key) + "\"");
}

void ZSecurePrefs::SetInt(std::string_view key, int value) { SetString(key, Policy::Text(value)); }
void ZSecurePrefs::SetFloat(std::string_view key, float value) { SetString(key, Policy::Text(value)); }

void ZSecurePrefs::Protect(std::string_view key) { state.unloaded.emplace(key); }

void ZSecurePrefs::DeleteKey(std::string_view key) {
  if (Resetting) return;
  CheckPasswordSet();
  // The entry in known may stay: GetString asks the store first and answers with the fallback.
  engine::Store::Get().remove(StoredKey(key));
}
void ZSecurePrefs::DeleteAll() { engine::Store::Get().clear(); }

void ZSecurePrefs::Tidy(bool (*stale)(std::string_view key)) {
  // A copy, since the loop removes and rewrites entries of the store.
  const auto stored = engine::Store::Get().values();
  for (const auto& [stored_key, value] : stored) {
    const auto key = InPlainText(stored_key) ? std::nullopt : TryDecrypt(stored_key);
    if (!key) continue;
    if (stale(*key))
      engine::Store::Get().remove(stored_key);
    else
      state.known[state.enciphered[*key] = stored_key] = ReadValue(stored_key, value);
  }
}

std::vector<std::string> Stored_Keys() {
  std::vector<std::string> keys;
  for (const auto& [stored_key, value] : engine::Store::Get().values())
    if (auto key = InPlainText(stored_key) ? std::nullopt : TryDecrypt(stored_key)) keys.push_back(std::move(*key));
  return keys;
}

void ZSecurePrefs::Save() {
  CheckPasswordSet();
  if (!Resetting) engine::Store::Get().SaveSoon();
}

void ZSecurePrefs::Save_Now() {
  if (!Resetting) engine::Store::Get().Save();
}

}  // namespace QV
