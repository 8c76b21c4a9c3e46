#include "net/client/refusal.h"

namespace vorn {
namespace {

using namespace commands;

bool Refuses(RespCreateAlliance::CreateAllianceStatus status) {
  return status != RespCreateAlliance::CreateAllianceStatus::Success;
}

bool Refuses(RespKickMember::KickStatus status) {
  return status != RespKickMember::KickStatus::Ok;
}

bool Refuses(RespChangeRole::ChangeRoleStatus status) {
  return status != RespChangeRole::ChangeRoleStatus::Ok;
}

bool Refuses(AbdicateStatus status) {
  return status != AbdicateStatus::OkAbdicateStatus;
}

template <class Body>
bool Refuses(const veskel::Box<Body>& body) {
  return body && Refuses(body->status);
}

}  // namespace

bool WasRefused(const VornServiceResp& resp) {
  return resp.status != RespStatus::OK || Refuses(resp.createAlliance) ||
         Refuses(resp.kickMember) || Refuses(resp.changeRole) || Refuses(resp.abdicate);
}

}  // namespace vorn
