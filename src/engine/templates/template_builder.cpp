/*
 * Makes the objects and components of an expanded template in three rounds. BuildObject walks the
 * elements, attaches the components and sorts attributes and child elements to the component that
 * declares them, which leaves a list of plans. Build then binds the settings of all plans, and
 * calls OnRead only after the last one is bound. The rounds are apart because a setting may refer
 * to an object or action that comes later in the template. The plans and maps point into the
 * elements, which must therefore outlive the builder.
 */
#include "engine/templates/template_builder.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/templates/expansion.h"
#include "engine/templates/setting_mistake.h"
#include "engine/templates/settings.h"
#include "engine/templates/theme.h"

namespace vorn {
namespace {

bool NamesObject(const Element& element) {
  return element.name == "object" ||
         (!NamesComponent(element) && ComponentClass::Find(element.name));
}

// An empty function from FindAction means that the component lacks the action. The first component
// that has it wins.
Component* FindActor(const SceneObject& object, std::string_view action) {
  for (const auto& component : object.Components()) {
    if (Settings::FindAction(*component, action)) return component.get();
  }
  return nullptr;
}

}  // namespace

std::unique_ptr<SceneObject> TemplateBuilder::Build(const Element& root, Asset& asset) {
  if (!NamesObject(root)) FailAt(root.place, fmt::format("<{}> is no object", root.name));
  TemplateBuilder builder(asset);
  auto object = builder.BuildObject(root, 0);
  // Replaces the name that BuildObject chose: an asset "ui/shop/cell" gives "cell". Without a
  // slash, npos + 1 is 0 and the whole name stays.
  if (!root.Find("name")) object->name = asset.Name().substr(asset.Name().rfind('/') + 1);
  for (const Planned& plan : builder.planned_) {
    // ActionNamed starts its search for an action without a target at this object.
    builder.binding_ = &plan.component->Object();
    builder.Bind(plan.said, Settings::Of(*plan.component), plan.component);
  }
  for (const Planned& plan : builder.planned_) {
    At(plan.said.place, [&] { builder.Finish(plan); });
  }
  return object;
}

void TemplateBuilder::Finish(const Planned& plan) {
  try {
    plan.component->OnRead(*this);
  } catch (const SettingMistake& mistake) {
    // The component's own element is the place to tell if no attribute set the setting.
    FilePlace place = plan.said.place;
    for (const Attribute* attribute : plan.said.attributes) {
      if (attribute->name == mistake.setting) place = attribute->place;  // the last one holds
    }
    FailAt(place, mistake.what());
  }
}

std::unique_ptr<SceneObject> TemplateBuilder::BuildObject(const Element& element, int layer) {
  auto object = SceneObject::MakeDetached();
  objects_[&element] = object.get();
  for (const Attribute& attribute : element.attributes) {
    // try_emplace keeps the first element that has an id in a scope. One element can be known by
    // several ids, one for each scope.
    if (attribute.name == "id") ids_.try_emplace({attribute.scope, attribute.value}, &element);
  }
  const Attribute* id = element.Find("id");
  object->name = id ? id->value : element.name;
  object->layer = layer;

  std::vector<Planned> plans;
  // The element's own component is planned first, so it comes first when several declare the same
  // setting.
  if (const ComponentClass* own = ComponentClass::Find(element.name)) {
    plans.push_back({own, {element.name, element.place}});
  }
  for (const Element& child : element.children) {
    if (NamesComponent(child)) Plan(plans, child);
  }
  // Components are attached only now, since Plan may still have changed the class of an earlier
  // plan. settings[i] belongs to plans[i].
  std::vector<Settings> settings;  // of each one's component
  for (Planned& plan : plans) {
    plan.component = &object->Attach(plan.componentClass->make);
    settings.push_back(Settings::Of(*plan.component));
  }
  const auto findOwner = [&](std::string_view setting) -> Planned* {
    for (size_t i = 0; i < plans.size(); ++i) {
      if (settings[i].Find(setting)) return &plans[i];
    }
    return nullptr;
  };

  // What isn't the object's own goes to the first component that declares it.
  std::map<Planned*, std::vector<const Attribute*>> handedOn;
  // This must come before the children are built: they start with object->layer, which an
  // attribute may change here.
  for (const Attribute& attribute : element.attributes) {
    At(attribute.place, [&] {
      if (SetOnObject(*object, attribute)) return;
      Planned* owner = findOwner(attribute.name);
      if (!owner)
        throw Mistake(fmt::format("<{}> has no setting \"{}\"", element.name, attribute.name));
      handedOn[owner].push_back(&attribute);
    });
  }
  for (const Element& child : element.children) {
    if (NamesComponent(child)) continue;
    if (NamesObject(child)) {
      object->Link(BuildObject(child, object->layer));
    } else if (plans.empty()) {
      FailAt(child.place, fmt::format("<{}> is not known", child.name));
    } else {
      // An element that no component declares goes to the first one.
      Planned* owner = findOwner(child.name);
      (owner ? *owner : plans.front()).said.elements.push_back(&child);
    }
  }

  // An empty `addedIn` compares below every scope, so such a component keeps all scopes of the
  // element.
  for (Planned& plan : plans) {
    // Whoever uses a template has the last word.
    auto& attributes = plan.said.attributes;
    attributes.insert(attributes.begin(), handedOn[&plan].begin(), handedOn[&plan].end());
    // The last attribute of a name holds, so one of scope 0 has to come after one of scope 2. The
    // sort is stable and the handed on attributes were put in front, so within one scope the
    // component's own element beats the object's.
    std::ranges::stable_sort(attributes, std::greater(), &Attribute::scope);
    // What a part leaves out is not looked for among the ids of whoever uses the part.
    std::ranges::copy_if(element.scopes, std::back_inserter(plan.said.scopes),
                         [&](IdScope scope) { return scope >= plan.addedIn; });
    planned_.push_back(std::move(plan));
  }
  return object;
}

// A component takes the place of one of its class, or of a base class, that the object has from its
// element or from a template that it uses. Their settings add up.
void TemplateBuilder::Plan(std::vector<Planned>& plans, const Element& element) {
  const ComponentClass* componentClass = ComponentClass::Find(element.name);
  if (!componentClass)
    FailAt(element.place, fmt::format("there is no component <{}>", element.name));
  // Made only so that `includes` has an instance to test; it is dropped on return.
  const auto sample = componentClass->make();
  const IdScope scope = element.scopes.front();
  auto plan = std::ranges::find_if(plans, [&](const Planned& earlier) {
    // Two components of one class from the same scope stay two. An empty `addedIn` differs from
    // every scope, so the element's own component can be replaced.
    return earlier.addedIn != scope && earlier.componentClass->includes(*sample);
  });
  if (plan == plans.end()) plan = plans.emplace(plan);
  plan->componentClass = componentClass;
  plan->addedIn = scope;
  AddTo(plan->said, element);
}

bool TemplateBuilder::SetOnObject(SceneObject& object, const Attribute& attribute) {
  const auto& [name, value, place, scope] = attribute;
  if (name == "name") {
    object.name = value;
  } else if (name == "tag") {
    object.tag = value;
  } else if (name == "layer") {
    object.layer = Service<Assets>().GetTheme().LayerNamed(value);
  } else if (name == "active") {
    object.active_ = Parsed<bool>(value);
  } else if (name == "position") {
    object.SetLocalPosition(Parsed<Vector3>(value));
  } else if (name == "rotation") {
    object.SetLocalRotation(Parsed<Quaternion>(value));
  } else if (name == "scale") {
    object.SetLocalScale(Parsed<Vector3>(value));
  } else {
    // BuildObject has recorded the id already; true just keeps it from being handed to a
    // component. False sends the attribute on to one.
    return name == "id";
  }
  return true;
}

const Element* TemplateBuilder::Find(std::string_view id) const {
  const auto findPlain = [this](IdScope scope, std::string_view plainId) {
    const auto found = ids_.find({scope, plainId});
    return found == ids_.end() ? nullptr : found->second;
  };
  return FindById(findPlain, scope_, id);
}

bool TemplateBuilder::HasId(std::string_view id) const {
  return Find(id);
}

SceneObject& TemplateBuilder::ObjectWithId(std::string_view id) {
  // An unknown id gives null, which is never a key here, so it ends in the base class's answer.
  const auto found = objects_.find(Find(id));
  return found == objects_.end() ? Reading::ObjectWithId(id) : *found->second;
}

ActionCall TemplateBuilder::ActionNamed(std::string_view text) {
  ActionCall call;
  if (text.empty()) return call;
  std::string_view name = text;
  // The argument is cut off first, so that a dot inside it isn't taken for the one after the
  // target: "shop.Buy(1.5)" gives "shop", "Buy" and "1.5".
  if (const size_t open = name.find('('); open != name.npos && name.ends_with(')')) {
    call.argument = name.substr(open + 1, name.size() - open - 2);
    name = name.substr(0, open);
  }
  const size_t dot = name.rfind('.');
  call.action = name.substr(dot + 1);
  if (dot != name.npos) {
    call.target = FindActor(ObjectWithId(name.substr(0, dot)), call.action);
  } else {
    // The nearest object wins, from the one being bound up through its parents.
    for (const auto* object = binding_; object && !call; object = object->Parent()) {
      call.target = FindActor(*object, call.action);
    }
  }
  return call ? call : Reading::ActionNamed(text);
}

}  // namespace vorn
