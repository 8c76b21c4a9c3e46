/*
 * Answers logins and recoveries from the account store. A login finds the account by its `pelno`,
 * or makes one if that is empty, and gives the ticket that batches need. A recovery gives only a
 * `pelno`, with which the device must then log in. Both build a whole reply, and AnswerUserRequest
 * adds what ties it to its request.
 */
#include "gateway/server/logins.h"

#include "gateway/server/account_store.h"
#include "gateway/server/server_log.h"

namespace vorn {
namespace {

using userservice::BaseResp;
using userservice::ReqRepStatus;

BaseResp UserRefusal(ReqRepStatus status, const char* why) {
  Logger::WarnCh(kServerLog, why);
  BaseResp reply;
  reply.status = status;
  reply.errorMessage = why;
  return reply;
}

BaseResp LogIn(AccountStore& accounts, const std::string& pelno) {
  const auto clide = pelno.empty() ? accounts.AddAccount() : accounts.FindClideByPelno(pelno);
  // Not a new account: the device would take its token, and forget the one that it has.
  if (!clide) return UserRefusal(ReqRepStatus::FORBIDDEN, "The device's account is not kept here");

  BaseResp reply;
  reply.status = ReqRepStatus::OK;
  userservice::RespAllInOneLogin& login = reply.respAllInOneLogin.Ensure();
  login.clide = *clide;
  // A new account gets its first `pelno` here, while a known device gets its own back unchanged.
  login.pelno = pelno.empty() ? accounts.AddDevice(*clide) : pelno;
  accounts.EndRecovery(pelno);
  login.authenticationTicket = accounts.IssueTicket(*clide);
  Logger::LogCh(kServerLog, pelno.empty() ? "New account" : "Login of", *clide);
  return reply;
}

BaseResp Recover(AccountStore& accounts, const std::string& code, DateTime now) {
  const auto pelno = accounts.TakeRecoveryCode(code, now);
  if (!pelno) return UserRefusal(ReqRepStatus::NOT_FOUND, "No account has that recovery code");

  BaseResp reply;
  reply.status = ReqRepStatus::OK;
  reply.respRecoverLogin.Ensure().pelno = *pelno;
  // Dereferenced unchecked, which relies on the store knowing the account of a `pelno` that it has
  // just given.
  Logger::LogCh(kServerLog, "Recovery of", *accounts.FindClideByPelno(*pelno));
  return reply;
}

}  // namespace

BaseResp AnswerUserRequest(AccountStore& accounts, const userservice::BaseReq& request,
                           DateTime now) {
  using Type = userservice::ReqRepType;
  BaseResp reply;
  // Type and body must both fit: a login without its body is refused below instead of being
  // dereferenced.
  if (request.type == Type::AllInOneLogin && request.reqAllInOneLogin) {
    reply = LogIn(accounts, request.reqAllInOneLogin->pelno);
  } else if (request.type == Type::RecoverLogin && request.reqRecoverLogin) {
    reply = Recover(accounts, request.reqRecoverLogin->recoveryCode, now);
  } else {
    reply = UserRefusal(ReqRepStatus::ERROR, "The user service doesn't know that request");
  }
  // Set last, because each branch replaces the whole reply. Refusals carry them too.
  reply.id = request.id;
  reply.type = request.type;
  return reply;
}

}  // namespace vorn
