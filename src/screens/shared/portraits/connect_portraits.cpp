/*
 * Puts a model of the wanted building into the place that the requirement dialog offers, each time
 * that its event is raised.
 */
#include "screens/shared/portraits/connect_portraits.h"

#include "engine/scene/scene.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "session/session.h"
#include "ui/requirements/requirement_dialog.h"

namespace vorn {

void ConnectPortraits(Session& session) {
  session.Listen(Service<RequirementDialog::Events>().buildingWanted,
                 [](Widget& place, const config::BuildingTemplate& building) {
                   auto& model =
                       SceneObject::Create("model", &place.Object()).Add<QVUICameraWidget>();
                   // The new child takes the size of its place before the model is shown.
                   model.SetSize(place.Width(), place.Height());
                   model.Show(PortraitOf(&building).model);  // of a hangar its shuttle
                 });
}

}  // namespace vorn
