/*
 * Maps secrets to accounts in one SQLite file and stores the records behind them. A device's pelno
 * finds the clide, IssueTicket gives that clide a fresh ticket, and Load opens the account by it.
 * Callers hold the plain secret and the tables its digest, so a lookup by secret digests it first.
 * Records are checked on the way in as well as out, and changes that belong together share one
 * transaction.
 */
#include "gateway/server/account_store.h"

#include <fmt/format.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <algorithm>

#include "gateway/server/server_log.h"
#include "records/record.h"
#include "system/random/global_random.h"

namespace vorn {
namespace {

using Blob = Database::Blob;

constexpr std::string_view kFile = "accounts.sqlite";

// In letters of five bits each.
constexpr size_t kClideLength = 12;
constexpr size_t kTokenLength = 40;
constexpr size_t kRecoveryCodeLength = 12;

// None of them is mistaken for another.
constexpr std::string_view kLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

std::string DrawClide() {
  std::string clide(kClideLength, '\0');
  for (char& letter : clide) letter = kLetters[GlobalRandomInteger(0, kLetters.size())];
  return clide;
}

std::string MakeSecret(size_t length) {
  std::string word(length, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(word.data()), static_cast<int>(length)) != 1) {
    throw std::runtime_error("the system gives no random bytes");
  }
  // 256 is a multiple of the 32 letters, so the remainder favours none: byte 200 gives 200 % 32 =
  // 8, the letter J. Another number of letters would have to divide 256 too.
  for (char& letter : word) letter = kLetters[static_cast<uint8_t>(letter) % kLetters.size()];
  return word;
}

// The secrets are random and long, so it needs no salt.
std::string DigestOf(std::string_view secret) {
  // These are 32 raw bytes, not text, so callers bind them as a Blob.
  std::string digest(SHA256_DIGEST_LENGTH, '\0');
  if (!SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(),
              reinterpret_cast<unsigned char*>(digest.data()))) {
    throw std::runtime_error("SHA-256 is not available");
  }
  return digest;
}

// None means that no row was found; a NULL in the column comes out as an empty string.
std::optional<std::string> FirstColumn(std::optional<Database::Row> row) {
  if (!row) return std::nullopt;
  return std::move(row->front());
}

// Half a record must not be played on and stored in the place of the whole.
template <class Record>
Record ReadWhole(std::string_view bytes) {
  bool truncated = false;
  auto record = veskel::FromBytes<Record>(bytes, &truncated);
  if (truncated) throw DatabaseError("a stored record is damaged");
  return record;
}

gateway::Account ReadAccount(std::string_view bytes) {
  auto account = ReadWhole<gateway::Account>(bytes);
  if (!account.player) throw DatabaseError("a stored account has no player");
  return account;
}

constexpr size_t kMaxAccount = 8 << 20;  // [bytes]; forty long battles have some 300,000

// Reads the bytes back with the function that loads them later, so a record that couldn't be
// loaded fails here, before it replaces the stored one.
template <class Record>
std::string WriteReadable(const Record& record, Record (*read)(std::string_view)) {
  std::string bytes = veskel::ToBytes(record);
  try {
    read(bytes);
  } catch (const std::exception& error) {
    throw UnfitToStore(fmt::format("what would be stored can't be read: {}", error.what()));
  }
  return bytes;
}

}  // namespace

AccountStore::AccountStore(const Folder& folder) : database_(folder.PathOf(kFile)) {
  using enum std::filesystem::perms;
  // The member database_ has opened the file by now, so it exists and its mode can be set.
  std::filesystem::permissions(folder.PathOf(kFile), owner_read | owner_write);
  database_.Run(R"(
      CREATE TABLE IF NOT EXISTS accounts (
        clide TEXT PRIMARY KEY,
        ticket BLOB UNIQUE,
        recovery_code BLOB UNIQUE,
        recovery_until INTEGER,  -- Unix ms
        batch_id INTEGER NOT NULL DEFAULT 0,
        batch_token_id TEXT,
        batch_reply BLOB,
        account BLOB,
        replaced_ticket BLOB UNIQUE))");  // for a former version, should it be run again
  database_.Run(R"(
      CREATE TABLE IF NOT EXISTS devices (
        pelno BLOB PRIMARY KEY,
        clide TEXT NOT NULL))");
  // New ids count up from the highest, so their order is the order in which tickets were replaced.
  database_.Run(R"(
      CREATE TABLE IF NOT EXISTS replaced_tickets (
        id INTEGER PRIMARY KEY,
        ticket BLOB UNIQUE,
        clide TEXT NOT NULL))");
  database_.Run(R"(
      CREATE TABLE IF NOT EXISTS recovered_devices (  -- until they log in
        pelno BLOB PRIMARY KEY,
        code BLOB UNIQUE))");
  database_.Run("CREATE TABLE IF NOT EXISTS society (id INTEGER PRIMARY KEY, record BLOB)");
}

// ---- Who is who ----

std::string AccountStore::AddAccount() {
  for (;;) {
    const std::string clide = DrawClide();
    // A clide that is taken makes the insert do nothing and return no row, so another is drawn.
    if (database_.Run("INSERT OR IGNORE INTO accounts (clide) VALUES (?) RETURNING 1", {clide})) {
      return clide;
    }
  }
}

std::string AccountStore::AddDevice(const std::string& clide) {
  const std::string pelno = MakeSecret(kTokenLength);
  database_.Run("INSERT INTO devices VALUES (?, ?)", {Blob{DigestOf(pelno)}, clide});
  return pelno;
}

std::optional<std::string> AccountStore::FindClideByPelno(std::string_view pelno) {
  return FirstColumn(
      database_.Run("SELECT clide FROM devices WHERE pelno = ?", {Blob{DigestOf(pelno)}}));
}

std::string AccountStore::IssueTicket(const std::string& clide) {
  const std::string ticket = MakeSecret(kTokenLength);
  database_.Together([&] {
    // The old digest has to be copied before the UPDATE below overwrites it. An account without a
    // ticket adds no row.
    database_.Run(
        "INSERT INTO replaced_tickets (ticket, clide) "
        "SELECT ticket, clide FROM accounts WHERE clide = ? AND ticket NOT NULL",
        {clide});
    database_.Run(
        "DELETE FROM replaced_tickets WHERE clide = ?1 AND id NOT IN "
        "(SELECT id FROM replaced_tickets WHERE clide = ?1 ORDER BY id DESC LIMIT 100)",
        {clide});
    // Batch ids start anew with the ticket, while batch_token_id and batch_reply stay, so a repeat
    // of the last batch can still be recognised and answered.
    database_.Run("UPDATE accounts SET ticket = ?, batch_id = 0 WHERE clide = ?",
                  {Blob{DigestOf(ticket)}, clide});
  });
  return ticket;
}

bool AccountStore::Holds(std::string_view ticket) {
  return database_.Run("SELECT 1 FROM accounts WHERE ticket = ?", {Blob{DigestOf(ticket)}})
      .has_value();
}

bool AccountStore::WasReplaced(std::string_view ticket) {
  return database_.Run("SELECT 1 FROM replaced_tickets WHERE ticket = ?", {Blob{DigestOf(ticket)}})
      .has_value();
}

std::optional<std::string> AccountStore::IssueRecoveryCode(const std::string& clide, DateTime now) {
  const std::string code = MakeSecret(kRecoveryCodeLength);
  const auto found = database_.Run(
      "UPDATE accounts SET recovery_code = ?, recovery_until = ? WHERE clide = ? RETURNING 1",
      {Blob{DigestOf(code)}, DateTimeToUnixMs(now + std::chrono::days(1)), clide});
  return found ? std::optional(code) : std::nullopt;
}

// The code isn't used up here: whoever loses the answer may send it again and get another pelno,
// until EndRecovery clears it or its day is over. At exactly recovery_until it no longer counts.
std::optional<std::string> AccountStore::TakeRecoveryCode(std::string_view code, DateTime now) {
  const std::string digest = DigestOf(code);
  const std::optional<std::string> clide = FirstColumn(
      database_.Run("SELECT clide FROM accounts WHERE recovery_code = ? AND recovery_until > ?",
                    {Blob{digest}, DateTimeToUnixMs(now)}));
  if (!clide) return std::nullopt;
  std::string pelno;
  database_.Together([&] {
    // The device of an earlier use is found through the code's digest, so this comes before the
    // row that links them is replaced.
    database_.Run(
        "DELETE FROM devices WHERE pelno IN (SELECT pelno FROM recovered_devices WHERE code = ?)",
        {Blob{digest}});
    pelno = AddDevice(*clide);
    database_.Run("INSERT OR REPLACE INTO recovered_devices VALUES (?, ?)",
                  {Blob{DigestOf(pelno)}, Blob{digest}});
  });
  return pelno;
}

void AccountStore::EndRecovery(std::string_view pelno) {
  const std::string digest = DigestOf(pelno);
  database_.Together([&] {
    // For a device that came by no code the subquery yields NULL, which equals nothing, so no
    // account is touched. It needs the device's row, hence the DELETE comes after.
    database_.Run(
        "UPDATE accounts SET recovery_code = NULL WHERE recovery_code = "
        "(SELECT code FROM recovered_devices WHERE pelno = ?)",
        {Blob{digest}});
    database_.Run("DELETE FROM recovered_devices WHERE pelno = ?", {Blob{digest}});
  });
}

void AccountStore::ShutOutDevices(const std::string& clide) {
  database_.Together([&] {
    database_.Run("DELETE FROM devices WHERE clide = ?", {clide});
    // Without this a device that is logged in could go on with its ticket until the next login.
    database_.Run("UPDATE accounts SET ticket = NULL WHERE clide = ?", {clide});
  });
}

// ---- What they own ----

std::optional<StoredAccount> AccountStore::Load(std::string_view ticket) {
  const auto found = database_.Run(
      "SELECT clide, batch_id, batch_token_id, batch_reply, account FROM accounts WHERE ticket = ?",
      {Blob{DigestOf(ticket)}});
  if (!found) return std::nullopt;
  const Database::Row& row = *found;
  // The indexes follow the columns of the SELECT above. A row holds strings, so a batch_id of 17
  // comes as "17"; the column is NOT NULL, so stoi has digits to read.
  StoredAccount stored{.clide = row[0], .lastBatch = {std::stoi(row[1]), row[2], row[3]}};
  // A NULL reads as empty and means no batch yet, so the account stays none.
  if (!row[4].empty()) stored.account = ReadAccount(row[4]);
  return stored;
}

std::optional<gateway::Account> AccountStore::Find(const std::string& clide) {
  const auto found =
      database_.Run("SELECT account FROM accounts WHERE clide = ? AND account NOT NULL", {clide});
  return found ? std::optional(ReadAccount(found->front())) : std::nullopt;
}

void AccountStore::ForEach(const std::function<void(gateway::Account&)>& visit) {
  database_.ForEachRow("SELECT clide, account FROM accounts WHERE account NOT NULL ORDER BY rowid",
                       {}, [&](Database::Row& row) {
                         std::optional<gateway::Account> account;
                         try {
                           account = ReadAccount(row[1]);
                         } catch (const std::exception& error) {
                           Logger::WarnCh(kServerLog, "The account", row[0],
                                          "can't be read:", error);
                           return;
                         }
                         // Outside the try, so what visit throws ends the walk and reaches the
                         // caller. Its changes to the account aren't stored.
                         visit(*account);
                       });
}

std::optional<gateway::Society> AccountStore::LoadSociety() {
  const auto found = database_.Run("SELECT record FROM society");
  return found ? std::optional(ReadWhole<gateway::Society>(found->front())) : std::nullopt;
}

// While the clock was behind, time passed all the same, so the lag stays until the clock has made
// up for it.
TimeSpan AccountStore::FindClockLag(DateTime clock) {
  const std::optional<gateway::Society> society = LoadSociety();
  const int64_t behind = society ? society->servedTime - DateTimeToUnixMs(clock) : 0;
  // Say the last served time is 12:00 and the clock says 11:50: the lag is 10 minutes, and is
  // kept. If the clock says 11:57 when next asked, with nothing served since, it is 3 behind, yet
  // the kept 10 stand: the gateway's time is 12:07, and the 7 minutes count. From 12:00 on the lag
  // is 0.
  return TimeSpan(behind > 0 ? std::max(behind, society->clockLag) : 0);
}

TimeSpan AccountStore::KeepClockLag(DateTime clock) {
  const TimeSpan lag = FindClockLag(clock);
  if (std::optional<gateway::Society> society = LoadSociety()) {
    society->clockLag = lag.count();
    Save(*society);
  }
  return lag;
}

void AccountStore::Save(const std::string& clide, const gateway::Account& account,
                        const gateway::Society& society, const LastBatch* batch) {
  // Encoded and measured before the transaction, so an unfit account touches nothing.
  const std::string bytes = WriteReadable(account, ReadAccount);
  if (bytes.size() > kMaxAccount) throw UnfitToStore("the account is too large");
  database_.Together([&] {
    database_.Run("UPDATE accounts SET account = ? WHERE clide = ?", {Blob{bytes}, clide});
    // An unfit society throws here, which takes back the account's update too.
    Save(society);
    // This leaves just the lambda; Together still commits.
    if (!batch) return;
    database_.Run(
        "UPDATE accounts SET batch_id = ?, batch_token_id = ?, batch_reply = ? WHERE clide = ?",
        {batch->id, batch->tokenId, Blob{batch->reply}, clide});
  });
}

void AccountStore::Save(const gateway::Society& society) {
  // The id is fixed at 1, so each save replaces the one row that LoadSociety reads.
  database_.Run("INSERT OR REPLACE INTO society VALUES (1, ?)",
                {Blob{WriteReadable(society, ReadWhole<gateway::Society>)}});
}

}  // namespace vorn
