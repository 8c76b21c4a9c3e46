// The one place that knows everybody: it fills a new session's ports, and hangs on it what the
// upper layers keep for that long.
#pragma once

namespace vorn {

class Session;

// Begins a session, without a player yet.
Session& BeginConnectedSession();

}  // namespace vorn
