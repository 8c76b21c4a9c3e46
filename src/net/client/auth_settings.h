// By what the device logs in on the selected server. It is kept in Machine::identity, a file that
// only its owner can read: the token is all that proves the account to be the player's.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "config/settings/setting.h"

namespace vorn {

// Changes reach the disk with Save.
class AuthSettings {
 public:
  explicit AuthSettings(ScopedPrefs identity) : prefs_(identity) {}

  // The device's token for the account; empty before the first login. Never for a log.
  std::string Pelno() const;
  void SetPelno(const std::string& pelno);

  std::string Clide() const;  // the player's id at the last login

  // For developers. Another name is another account: it forgets the token and the id.
  std::string Username() const;
  void SetUsername(const std::string& username);

  // Up to when that player has heard the news here, by the server's clock. The next login says so.
  int64_t NewsHeardTime() const;

  void Save() { prefs_.Save(); }

  // These save.
  void SetNewsHeardTime(std::string_view clide, int64_t time);  // nothing for any other player
  void Update(const std::string& pelno, const std::string& clide);
  void Clear();

 private:
  ScopedPrefs prefs_;
};

}  // namespace vorn
