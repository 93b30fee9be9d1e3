#pragma once
#include "game/dialogs/Dialog.h"

// What a player is asked whose identity has an account already. `SocialLoginAuthenicator` acts on the
// answers.
namespace Velmora {

class ProfilePicController;
struct CredentialsPreview;

/// Shows that account, and asks whether he wants to play it.
class AlreadyPlayingDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> chipText, loyaltyText, levelText;
  /// Only Facebook tells who he is.
  Ref<RichText> facebookNameText;
  Ref<ProfilePicController> profilePic;

  /// Dropped when he stays with the account of this device.
  Callback<> agreed;
  void Show(const CredentialsPreview& preview);

  void OnOk() override;
  void OnCancel() override { OnClose(true); }
  bool OnAndroidBackButtonPressed() override { return true; }
};

/// That account is behind the one of this device: shows both, and asks whose progress is to count.
class ManageDataDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);
  Ref<ScalingButton> mergeProgressButton, overwriteProgressButton;
  /// Each has the texts "LoyaltyValueText", "VIPLevelValueText" and "ChipsValueText".
  Ref<SceneObject> serverAccount, deviceAccount;

  enum class Choice { KeepAccountData, OverwriteData, Back };
  /// After `OverwriteData` it stays, with its buttons off, until whoever asks the server closes it.
  Callback<Choice> chosen;
  void Show(const CredentialsPreview& preview, bool isFacebook);

  void Start() override;
  void OnBack() override;

 private:
  void KeepAccountDataPressed();
  void OverwriteDataButtonPressed();
};

}  // namespace Velmora
