/*
 * Binds what an element says to declared settings. Read and ReadRecord gather it into a Said and
 * pass that to Bind, which takes the attributes, then the child elements, then what was left out.
 * Read also offers unknown elements to the Declared and calls its OnRead at the end. The functions
 * of a setting's kind get this Reading, with scope_ set to the scope of the attribute that is
 * being parsed.
 */
#include "engine/templates/reading.h"

#include <fmt/format.h>

#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"

namespace vorn {

// Said keeps pointers into the element, which must outlive it.
void Reading::AddTo(Said& said, const Element& element) {
  said.name = element.name;
  said.place = element.place;
  for (const Attribute& attribute : element.attributes) said.attributes.push_back(&attribute);
  for (const Element& child : element.children) said.elements.push_back(&child);
  said.scopes.insert(said.scopes.begin(), element.scopes.begin(), element.scopes.end());
}

void Reading::Read(const Element& element, Declared& declared) {
  Said said;
  AddTo(said, element);
  Bind(said, Settings::Of(declared), &declared);
  At(element.place, [&] { declared.OnRead(*this); });
}

void Reading::ReadRecord(const Element& element, const Settings& settings) {
  Said said;
  AddTo(said, element);
  Bind(said, settings, nullptr);
}

void Reading::Bind(const Said& said, const Settings& settings, Declared* declared) {
  std::vector<std::string_view> given;  // so few that a search is quicker than a set
  // From the back, so that the first value met is the one that holds and weaker ones aren't
  // parsed. Those must still name a setting.
  for (auto last = said.attributes.rbegin(); last != said.attributes.rend(); ++last) {
    const Attribute& attribute = **last;
    const Setting* setting = settings.Find(attribute.name);
    if (!setting) {
      FailAt(attribute.place, fmt::format("<{}> has no setting \"{}\"", said.name, attribute.name));
    }
    if (Contains(given, attribute.name)) continue;
    given.push_back(attribute.name);
    scope_ = attribute.scope;
    At(attribute.place, [&] { setting->kind->parse(setting->value, attribute.value, *this); });
  }
  // After the attributes, as an attribute replaces a whole list and elements add to it. One name
  // may come several times.
  for (const Element* element : said.elements) {
    given.push_back(element->name);
    At(element->place, [&] {
      if (const Setting* setting = settings.Find(element->name)) {
        setting->kind->read(setting->value, *element, *this);
      } else if (!declared || !declared->ReadElement(*element, *this)) {
        throw Mistake(fmt::format("<{}> is not known in <{}>", element->name, said.name));
      }
    });
  }
  for (const Setting& setting : settings.All()) {
    if (!Contains(given, setting.name)) At(said.place, [&] { BindLeftOut(said, setting); });
  }
}

void Reading::BindLeftOut(const Said& said, const Setting& setting) {
  if (setting.kind->findsItsId) {
    // A setting "title" that refers to an object takes the one with the id "title", from the first
    // scope that has it.
    for (const IdScope scope : said.scopes) {
      scope_ = scope;
      if (HasId(setting.name)) return setting.kind->parse(setting.value, setting.name, *this);
    }
  }
  if (setting.required) throw Mistake(fmt::format("<{}> needs \"{}\"", said.name, setting.name));
}

SceneObject& Reading::ObjectWithId(std::string_view id) {
  throw Mistake(fmt::format("there is no id \"{}\"", id));
}

ActionCall Reading::ActionNamed(std::string_view text) {
  throw Mistake(fmt::format("nothing here has the action \"{}\"", text));
}

}  // namespace vorn
