// What can be added to the console, as components beside it. The console's template has all of
// them; the password gate lets everybody through until it is given a password.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "devtools/console/kz_console.h"
#include "foundation/math/vector2.h"

namespace vorn {

class Label;
class TextInput;

// Shows and hides the console.
class KzCToggleOnKey : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  std::string key_ = "`";
};

// Calls somebody when one of the screen's upper corners is held, for where there are no keys.
class HeldCorner : public Component {
 public:
  void Declare(Settings& settings) override;

 protected:
  virtual void OnHeld() = 0;

 private:
  void OnFrame() override;

  float secsRequiredToPress_ = 1;
  Vector2 pressArea_{100, 100};  // [pixels]
  bool isRight_ = false;
  float secsPressed_ = 0;
};

class KzCVisibleOnPress : public HeldCorner {
  void OnHeld() override { Object().Get<KzConsole>()->SetVisible(true); }
};

// Adds "Email" to the menu, which mails the log, and "dev/Set Email" for the address.
class KzCEmail : public Component {
 public:
  std::string to;  // unless an address is stored
  std::string subject = "Console Log";
  std::function<std::string(const LogEntry&)> formatter;
  std::function<std::string(std::string)> postFormatter;  // for the whole; may be empty
  bool inverted = false;                                  // the newest comes first

  std::string GetLink() const;
  void SendEmail();
  void SetEmail();

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;  // after the game's own entries
  void OnDestroyed() override;
  void OkClicked();
  void CancelClicked() { entry_->SetActive(false); }

  Handle<SceneObject> entry_;
  Handle<TextInput> address_;
};

// Hides the console again until its password has been typed, once on a device. Its template can
// give it one, as Hash() writes it.
class KzPasswordEntry : public Component {
 public:
  void SetPassword(std::string_view password, std::string_view question = {});
  void SetHashedPassword(std::string_view md5, std::string_view question = {});
  bool Accepted() const;
  static std::string Hash(std::string_view text);

  bool saveLastPassword = true;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFirstFrame() override { Check(); }
  void Check();
  void Compare();
  void CancelClicked() { entry_->SetActive(false); }

  std::string hash_;  // of the password; empty: there is none
  bool accepted_ = false;
  Handle<SceneObject> entry_;
  Handle<Label> question_;
  Handle<TextInput> typed_;
};

}  // namespace vorn
