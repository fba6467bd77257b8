#pragma once

// What a build of the game sets. The store's password and salt key every value of every install: they must never change
// once the game is out, and are never logged.
namespace QV::Build {

#ifndef JJ2_STORE_PASSWORD
#define JJ2_STORE_PASSWORD "q7Lm2Rz9Tn4Vb8Kd1"  // 17 letters and digits
#endif
#ifndef JJ2_STORE_SALT
#define JJ2_STORE_SALT "h3Wc6Yp0Sx5Gf2Jt8N"  // 18 letters and digits
#endif

inline constexpr const char* kStorePassword = JJ2_STORE_PASSWORD;
inline constexpr const char* kStoreSalt = JJ2_STORE_SALT;
// Only for values written before the store was initialised.
inline constexpr const char* kFallbackPassword = "KDOWMRTQZLB";
inline constexpr const char* kFallbackSalt = "40718263951";

// Where players' events and profiles go: "https://…" without a closing slash, and the key that the backend wants.
// Without an address nothing is kept nor sent. Neither is ever logged.
#ifndef JJ2_SYNC_ADDRESS
#define JJ2_SYNC_ADDRESS ""
#endif
#ifndef JJ2_SYNC_KEY
#define JJ2_SYNC_KEY ""
#endif
inline constexpr const char* kSyncAddress = JJ2_SYNC_ADDRESS;
inline constexpr const char* kSyncKey = JJ2_SYNC_KEY;

// The game's units at the advertising service, and the phones that only see test ads. These are for the stand-in: a
// store build brings its own.
inline constexpr const char* kBannerUnit = "ca-app-pub-0/1";
inline constexpr const char* kInterstitialUnit = "ca-app-pub-0/2";
inline constexpr const char* kRewardedUnit = "ca-app-pub-0/3";
inline constexpr const char* kAppOpenUnit = "ca-app-pub-0/4";
inline constexpr const char* kTestDevices[] = {"SIMULATOR"};

// A build that measures frames on real phones, and the level at which every launch of it starts (0: the player's own).
#ifdef JJ2_MEASURE
inline constexpr bool kMeasures = true;
inline constexpr int kMeasuredLevel = JJ2_MEASURE + 0;
#else
inline constexpr bool kMeasures = false;
inline constexpr int kMeasuredLevel = 0;
#endif

#ifdef JJ2_DEBUG_MODE
inline constexpr bool kDebugMode = true;  // debug lines on the console
#else
inline constexpr bool kDebugMode = false;
#endif
inline constexpr const char* kBuild = "1";
inline constexpr const char* kPromotedApp = "https://play.tarnwick.example/jj";  // by the older ads of our own
inline constexpr const char* kStorePage = "https://play.tarnwick.example/jj2";
inline constexpr const char* kStore = "https://play.tarnwick.example";
inline constexpr const char* kPackage = "com.tarnwick.jj2";
inline constexpr const char* kReachable = "https://tarnwick.example";  // answers whenever there is a network
inline constexpr const char* kCreator = "Tarnwick";
inline constexpr const char* kChatInvitation = "https://chat.tarnwick.example/jj2";
inline constexpr const char* kTermsPage = "https://tarnwick.example/terms";
inline constexpr const char* kSupportMail = "hello@tarnwick.example";

}  // namespace QV::Build
