// The second step from a template's XML to its objects: makes them and their components, and then,
// when all that can be referred to exists, binds the settings.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"
#include "engine/templates/reading.h"

namespace vorn {

class TemplateBuilder : private Reading {
 public:
  // `root` is expanded; see expansion.h. Throws AssetError.
  static std::unique_ptr<SceneObject> Build(const Element& root, Asset& asset);

 private:
  struct Planned {
    const ComponentClass* componentClass = nullptr;
    Said said;
    std::optional<IdScope> addedIn;  // none for the component that the object's element stands for
    Component* component = nullptr;
  };

  using Reading::Reading;

  void Finish(const Planned& plan);  // once everything is bound
  std::unique_ptr<SceneObject> BuildObject(const Element& element, int layer);
  static void Plan(std::vector<Planned>& plans, const Element& element);
  static bool SetOnObject(SceneObject& object, const Attribute& attribute);

  const Element* Find(std::string_view id) const;
  bool HasId(std::string_view id) const override;
  SceneObject& ObjectWithId(std::string_view id) override;
  ActionCall ActionNamed(std::string_view text) override;

  std::map<const Element*, SceneObject*> objects_;
  std::map<std::pair<IdScope, std::string_view>, const Element*> ids_;  // of the objects
  std::vector<Planned> planned_;  // children before their parents
  const SceneObject* binding_ = nullptr;
};

}  // namespace vorn
