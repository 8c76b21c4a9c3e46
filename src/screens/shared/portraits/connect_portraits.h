// Gives the dialogs of the layers below their pictures.
#pragma once

namespace vorn {

class Session;

void ConnectPortraits(Session& session);

}  // namespace vorn
