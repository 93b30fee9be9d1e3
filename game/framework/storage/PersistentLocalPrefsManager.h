#pragma once
#include <string_view>

namespace Velmora {

/// The keys of what this device remembers, and which of it outlives the player's account.
struct PersistentLocalPrefsManager {
  /// When the account is reset: in one save, everything goes but the player's settings and what concerns the
  /// device. Those of them that were never set get their defaults.
  static void ClearNonPersistentPrefs();

  // Kept
  static constexpr std::string_view LOCATION_SERVICE_SET = "Location_Service_Set";
  static constexpr std::string_view MUSIC_ON = "PlayerPrefs_MusicOn";
  static constexpr std::string_view LV_UP_DIALOG_ON = "PlayerPrefs_LevelUpDialogOn";
  static constexpr std::string_view SFX_ON = "PlayerPrefs_SoundEffectsOn";
  static constexpr std::string_view VIBRATION_ON = "PlayerPrefs_VibrationOn";
  static constexpr std::string_view SESSION_COUNT = "SessionCount";
  static constexpr std::string_view INVITED_FRIENDS = "Invite_Friends";
  static constexpr std::string_view LAST_RATED_VERSION = "Last_Rated_Version";
  static constexpr std::string_view LAST_ASKED_VERSION = "Last_Asked_Version";
  // Of the table
  static constexpr std::string_view INSURANCE_OPTION = "InsuranceOption";
  static constexpr std::string_view PLAY_SPEED = "PlaySpeed";
  static constexpr std::string_view DEALER_BJ = "DealerBJ";
  static constexpr std::string_view PLAYER_BJ = "PlayerBJ";
  static constexpr std::string_view VOICE_TYPE = "VoiceType";

  // Gone with the account
  static constexpr std::string_view BG_FX_ON = "PlayerPrefs_BgFxOn";
  static constexpr std::string_view ASKED_TO_PUBLISH_FB = "AskedTOPublishFB";
  static constexpr std::string_view LAST_ASKED_TIMESTAMP = "Last_Asked_TimeStamp";
  static constexpr std::string_view LAST_FBBLOCKER_TIMESTAMP = "Last_FBB_TimeStamp";
  static constexpr std::string_view RATING_HOURLY_CODE = "Rating_Hourly_Code";
  static constexpr std::string_view RATING_HOURLY_COUNT = "Rating_Hourly_Count";
  static constexpr std::string_view RATING_REPEAT_STOP = "Rating_Repeat_Stop";
  static constexpr std::string_view RATING_STEP_KVALUE = "Rating_Step_KValue";
  static constexpr std::string_view SIGN_ON_ATTEMPT_FOR_PANHANDLING = "SignOnAttemptForPanhandling";
  static constexpr std::string_view STARTER_PACK_BLOCKER_SHOWN_COUNT = "STARTER_PACK_BLOCKER_COUNT";
  static constexpr std::string_view STARTER_PACK_BLOCKER_TIMESTAMP = "STARTER_PACK_BLOCKER_TIMESTAMP";
  static constexpr std::string_view STARTER_PACK_LOW_FUNDS_SHOWN_COUNT = "STARTER_PACK_LOW_FUNDS_SHOWN_COUNT";
  static constexpr std::string_view FACEBOOK_CONNECT_BLOCKER_SHOWN_COUNT = "INSTALL_FACEBOOK_BLOCKER";
  static constexpr std::string_view FACEBOOK_CONNECT_BLOCKER_TIMESTAMP = "Last_CONNECTFBB_TimeStamp";
  static constexpr std::string_view PLAY_ON_FACEBOOK_BLOCKER_TIMESTAMP = "Last_PLAYONFBB_TimeStamp";
  static constexpr std::string_view AD_TOGGLE = "ADTOGGLE";
  static constexpr std::string_view VIDEOAD_WATCHED_TOTAL = "VIDEOAD_WATCHED_TOTAL";
  static constexpr std::string_view VIDEOAD_DAY_LAST = "VIDEOAD_DAY_LAST";
  static constexpr std::string_view SLOTS_CROSS_PROMO_TAPPED = "SLOTS_CROSS_PROMO_TAPPED";
};

}  // namespace Velmora
