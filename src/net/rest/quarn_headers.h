/*
 * Keeps the header names for requests and responses in one place.
 */
#pragma once

/// Names of the API's custom HTTP headers.
namespace client::QuarnHeaders {

inline constexpr const char* Environment = "Quarn-Environment";
inline constexpr const char* Version = "Quarn-Version";
inline constexpr const char* Fingerprint = "Quarn-Fingerprint";
inline constexpr const char* HardwareFingerprint = "Quarn-Hardware-Fingerprint";
inline constexpr const char* GameType = "Tarsel-Game-Type";
inline constexpr const char* Captcha = "Quarn-Captcha";
// Read from a 429 response. If it isn't empty, the exceeded limit is reported together with a
// captcha.
inline constexpr const char* CaptchaSiteKey = "Quarn-Captcha-SiteKey";

}  // namespace client::QuarnHeaders
