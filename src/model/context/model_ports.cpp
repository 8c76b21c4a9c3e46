/*
 * Creates and destroys the ports here, where PlayerUi and PlayerActions are complete types for
 * unique_ptr.
 */
#include "model/context/model_ports.h"

#include "model/context/player_actions.h"
#include "model/context/player_ui.h"

namespace vorn {

ModelPorts::ModelPorts()
    : ui(std::make_unique<PlayerUi>()), actions(std::make_unique<PlayerActions>()) {}

ModelPorts::~ModelPorts() = default;

}  // namespace vorn
