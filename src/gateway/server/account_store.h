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

// The last batch that was applied. It may come again by a later ticket.
struct LastBatch {
  int32_t id = 0;  // 0: none yet under this ticket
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

  // It holds for a day, until the next is issued, or the device that it has let in has logged in.
  // None for an unknown account.
  std::optional<std::string> IssueRecoveryCode(const std::string& clide, DateTime now);
  // Gives a new device's pelno. One that the code gave before has got lost, and leads nowhere now.
  std::optional<std::string> TakeRecoveryCode(std::string_view code, DateTime now);
  void EndRecovery(std::string_view pelno);  // of a device that logs in
  // No device that is in the account now gets in again.
  void ShutOutDevices(const std::string& clide);

  // ---- What they own ----
  std::optional<StoredAccount> Load(std::string_view ticket);
  // None for one that is unknown or has had no batch yet.
  std::optional<gateway::Account> Find(const std::string& clide);
  // One that can't be read is logged and left out.
  void ForEach(const std::function<void(gateway::Account&)>& visit);
  std::optional<gateway::Society> LoadSociety();  // none before the first was saved
  // By how much the gateway's time is later than the machine's clock: it never goes back.
  TimeSpan FindClockLag(DateTime clock);
  TimeSpan KeepClockLag(DateTime clock);  // the same, from now on

  // Both or neither, or throws UnfitToStore. Without a batch the last one stays.
  void Save(const std::string& clide, const gateway::Account& account,
            const gateway::Society& society, const LastBatch* batch = nullptr);
  void Save(const gateway::Society& society);

 private:
  Database database_;
};

}  // namespace vorn
