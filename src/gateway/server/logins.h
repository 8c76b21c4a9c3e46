// The user service: a device logs in by its token, or gets one for a recovery code. A user name or
// a platform's id proves nothing here, and so opens no account.
#pragma once

#include "foundation/time/date_time.h"
#include "records/net/user.h"

namespace vorn {

class AccountStore;

// A request that comes twice does no harm: an account has no player before its first batch.
userservice::BaseResp AnswerUserRequest(AccountStore& accounts, const userservice::BaseReq& request,
                                        DateTime now);

}  // namespace vorn
