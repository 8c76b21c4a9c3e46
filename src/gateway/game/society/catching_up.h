// What has gone on without the player since he was last here. There is no thread and no timer: it
// is made up for before each of his requests, as of that request's time.
#pragma once

namespace vorn {

class ServedPlayer;

void CatchUp(ServedPlayer& player);

}  // namespace vorn
