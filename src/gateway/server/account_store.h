// The accounts on disk, what they share, and the secrets that lead to them: a device's token (the
// pelno), the ticket of a login, a recovery code. It makes each secret, hands it out once and keeps
// only its digest.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "foundation/time/date_time.h"
#include "gateway/server/database.h"
#include "records/gateway/game.h"
#include "system/files/folder.h"

namespace vorn {

// The last batch that was applied under a ticket.
struct LastBatch {
  int32_t id = 0;  // 0: none yet
  std::string tokenId;
  std::string reply;
};

struct StoredAccount {
  std::string clide;
  std::optional<gateway::Account> account;  // none before the first batch
  LastBatch lastBatch;
};

// An account that nobody could have come by honestly, or that couldn't be read again. It isn't
// stored, for others would have to wait for it or fail with it.
class UnfitToStore : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// One call at a time. What a call changes is on the disk when it returns; else it throws.
class AccountStore {
 public:
  explicit AccountStore(const Folder& folder);

  // ---- Who is who ----
  std::string AddAccount();                         // gives its clide
  std::string AddDevice(const std::string& clide);  // gives its pelno
  std::optional<std::string> FindClideByPelno(std::string_view pelno);

  // It holds until the account's next login.
  std::string IssueTicket(const std::string& clide);
  bool Holds(std::string_view ticket);
  bool WasReplaced(std::string_view ticket);  // by a later one; the last hundred are remembered

  // It holds for a day, or until it is taken or the next is issued. None for an unknown account.
  std::optional<std::string> IssueRecoveryCode(const std::string& clide, DateTime now);
  // Only the call that took it may come again, since its answer can be lost.
  std::optional<std::string> TakeRecoveryCode(std::string_view code, std::string_view tokenId,
                                              DateTime now);
  // No device that is in the account now gets in again.
  void ShutOutDevices(const std::string& clide);

  // ---- What they own ----
  std::optional<StoredAccount> Load(std::string_view ticket);
  // None for one that is unknown or has had no batch yet.
  std::optional<gateway::Account> Find(const std::string& clide);
  // One that can't be read is logged and left out.
  void ForEach(const std::function<void(gateway::Account&)>& visit);
  std::optional<gateway::Society> LoadSociety();  // none before the first was saved

  // Both or neither, or throws UnfitToStore. Without a batch the last one stays.
  void Save(const std::string& clide, const gateway::Account& account,
            const gateway::Society& society, const LastBatch* batch = nullptr);
  void Save(const gateway::Society& society);

 private:
  Database database_;
};

}  // namespace vorn
