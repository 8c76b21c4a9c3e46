/*
 * Merges a parsed template with the files that it uses into one tree. Expander walks the written
 * elements with ExpandInto; a use has its attributes and children expanded first and then goes to
 * ExpandFile, which expands the other file and joins the two. FileUse holds the state of one such
 * step, while the count of elements and the next scope are shared by the whole run. Joining works
 * by order: stronger attributes are appended behind weaker ones, and each carries the scope for
 * the ids in it.
 */
#include "engine/templates/expansion.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <map>
#include <optional>
#include <set>
#include <utility>

#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "engine/templates/setting_text.h"
#include "engine/templates/theme.h"

namespace vorn {
namespace {

std::optional<Attribute> TakeAttribute(Element& element, std::string_view name) {
  const Attribute* found = element.Find(name);
  if (!found) return std::nullopt;
  // Copied before the erase, which would leave the pointer dangling. All of that name go, so that
  // no weaker value comes to light.
  const Attribute taken = *found;
  std::erase_if(element.attributes,
                [&](const Attribute& other) { return other.name == taken.name; });
  return taken;
}

template <class T>
void Append(std::vector<T>& list, std::vector<T> more) {
  list.insert(list.end(), std::move_iterator(more.begin()), std::move_iterator(more.end()));
}

// One use of one file.
struct FileUse {
  IdScope scope = 0;
  int depth = 0;
  std::map<std::string, Attribute, std::less<>> parameters;
  std::map<std::string, std::vector<Element>> content;  // by slot, until that takes it
  std::set<std::string> ids;
};

// Looks at each attribute instead of calling Find, since a template's root can have several ids:
// its own, and in the outer scope the one that the use gave it.
const Element* FindPlainId(const Element& root, IdScope scope, std::string_view id) {
  for (const Attribute& attribute : root.attributes) {
    if (attribute.scope == scope && attribute.name == "id" && attribute.value == id) return &root;
  }
  for (const Element& child : root.children) {
    if (const Element* found = FindPlainId(child, scope, id)) return found;
  }
  return nullptr;
}

class Expander {
 public:
  Element ExpandTop(const Element& written) {
    Element nothingGiven{.name = "use", .place = written.place};
    return ExpandFile(written, nothingGiven, 0);
  }

 private:
  // A <part> declares its parameters with their defaults, and holds the root.
  static const Element& TakeParameters(const Element& written, Element& given, FileUse& file) {
    if (written.name != "part") return written;
    if (written.children.size() != 1) FailAt(written.place, "a <part> holds one element");
    for (Attribute parameter : written.attributes) {
      parameter.scope = file.scope;
      // Taken out of the use, or ExpandFile would put it on the root as well. A given value keeps
      // the giver's scope; a default has this file's.
      file.parameters[parameter.name] = TakeAttribute(given, parameter.name).value_or(parameter);
    }
    return written.children.front();
  }

  // `given` is the <use>, whose attributes and children are expanded already.
  Element ExpandFile(const Element& written, Element& given, int depth) {
    constexpr int kMaxDepth = 16;
    if (depth > kMaxDepth) FailAt(given.place, "a template uses itself");
    FileUse file{.scope = nextScope_++, .depth = depth};
    const Element& writtenRoot = TakeParameters(written, given, file);

    std::vector<Element> overrides, components;
    for (Element& child : std::exchange(given.children, {})) {
      const std::string slot = TakeAttribute(child, "slot").value_or(Attribute()).value;
      auto& list = child.name == "with"    ? overrides
                   : NamesComponent(child) ? components
                                           : file.content[slot];
      list.push_back(std::move(child));
    }

    std::vector<Element> roots;
    ExpandInto(roots, writtenRoot, file);
    if (roots.size() != 1) FailAt(writtenRoot.place, "a template needs one root");
    Element root = std::move(roots.front());
    for (auto& [slot, content] : file.content) {
      // What is left found no slot. Without a slot name it goes under the root; with one it is a
      // mistake.
      if (!slot.empty()) FailAt(content.front().place, fmt::format("no slot \"{}\"", slot));
      Append(root.children, std::move(content));
    }
    // The order decides who wins: an override of the root comes behind the root's own attributes,
    // and the use's attributes behind both.
    for (Element& override : overrides) Override(root, std::move(override));
    Append(root.attributes, std::move(given.attributes));
    Append(root.children, std::move(components));
    return root;
  }

  static void Override(Element& root, Element with) {
    const std::string id = with.Required("id");
    TakeAttribute(with, "id");
    const auto findPlain = [&](IdScope scope, std::string_view plainId) {
      return FindPlainId(root, scope, plainId);
    };
    // The file's own scope comes first, then those of the templates that its root uses, so its own
    // id wins over one deeper in.
    for (const IdScope scope : root.scopes) {
      if (auto* target = const_cast<Element*>(FindById(findPlain, scope, id))) {
        Append(target->attributes, std::move(with.attributes));
        Append(target->children, std::move(with.children));
        return;
      }
    }
    FailAt(with.place, fmt::format("the template has no id \"{}\"", id));
  }

  void ExpandInto(std::vector<Element>& list, const Element& written, FileUse& file) {
    constexpr int kMaxElements = 20'000;
    // Counts over all files of the run, since templates that use others several times multiply.
    if (++elements_ > kMaxElements) FailAt(written.place, "too many elements");
    Element element{.name = written.name, .place = written.place, .scopes = {file.scope}};
    element.attributes.reserve(written.attributes.size());
    for (const Attribute& attribute : written.attributes) AddAttribute(element, attribute, file);
    // Comes before the ids and children: two alternatives may share an id, and what is left out
    // isn't expanded. Its parameters are put in already, so an unknown one fails even here.
    if (!MeetsConditions(written, element)) return;

    if (element.name == "slot") {
      const std::string name = TakeAttribute(element, "name").value_or(Attribute()).value;
      // Extracting empties the slot, so a second one of that name gets its own children, the
      // default.
      if (auto given = file.content.extract(name)) return Append(list, std::move(given.mapped()));
      for (const Element& child : written.children) ExpandInto(list, child, file);
      return;
    }
    if (const Attribute* id = element.Find("id"); id && element.name != "with") {
      if (!file.ids.insert(id->value).second) {
        FailAt(id->place, fmt::format("the id \"{}\" is given twice", id->value));
      }
    }
    // Expanded with this file's parameters and scope, before ExpandUse hands them to the other
    // template.
    for (const Element& child : written.children) ExpandInto(element.children, child, file);
    list.push_back(element.name == "use" ? ExpandUse(std::move(element), file)
                                         : Styled(std::move(element)));
  }

  Element ExpandUse(Element use, const FileUse& file) {
    const std::string name = use.Required("template");
    TakeAttribute(use, "template");
    const Element* written = nullptr;
    At(use.place, [&] { written = assets_.FindXml(name); });
    if (!written) FailAt(use.place, fmt::format("there is no template \"{}\"", name));
    // A part that has a parameter "style" says itself what it goes for.
    if (written->name != "part" || !written->Find("style")) use = Styled(std::move(use));
    Element root = ExpandFile(*written, use, file.depth + 1);
    // Outermost first: if file 0 uses 1, whose root uses 2, the root ends with the scopes 0, 1, 2.
    root.scopes.insert(root.scopes.begin(), file.scope);
    return root;
  }

  // Puts in the parameters. An attribute that is nothing but an empty one is left out.
  static void AddAttribute(Element& element, Attribute attribute, const FileUse& file) {
    attribute.scope = file.scope;
    std::string& value = attribute.value;
    // A brace without a letter behind it stays. "Buy {n}!" with n as 3 turns into "Buy 3!", and
    // the search goes on behind the 3, so braces in an argument aren't replaced in turn. For an
    // empty argument the subtraction wraps and the ++ brings it back.
    for (size_t open = 0; (open = value.find('{', open)) != value.npos; ++open) {
      const size_t close = value.find('}', open);
      if (close == value.npos || !std::isalpha(static_cast<unsigned char>(value[open + 1])))
        continue;
      const std::string name = value.substr(open + 1, close - open - 1);
      const auto found = file.parameters.find(name);
      if (found == file.parameters.end()) {
        FailAt(attribute.place, fmt::format("there is no parameter \"{}\"", name));
      }
      const Attribute& argument = found->second;
      if (open == 0 && close + 1 == value.size()) {
        if (argument.value.empty()) return;
        // Its ids, and its mistakes, are those of whoever gave it.
        attribute.place = argument.place;
        // An id names an element of this file, even if its text was given from outside.
        if (attribute.name != "id") attribute.scope = argument.scope;
      }
      constexpr size_t kMaxLength = 1 << 16;
      if (value.size() > kMaxLength) FailAt(attribute.place, "too long");
      value.replace(open, close - open + 1, argument.value);
      open += argument.value.size() - 1;
    }
    element.attributes.push_back(std::move(attribute));
  }

  static bool MeetsConditions(const Element& written, Element& element) {
    const auto holds = [&](std::string_view name) {
      const auto condition = TakeAttribute(element, name);
      return condition && !condition->value.empty() && condition->value != "false";
    };
    // Looks at the written element too, as AddAttribute drops an attribute whose parameter is
    // empty: if="{icon}" without an icon has to hide the element, not to count as no condition.
    return (holds("if") || !written.Find("if")) && !holds("unless");
  }

  // Weakest first: the theme's style for this element name, the named styles, then the element's
  // own attributes.
  Element Styled(Element element) const {
    Theme::Style style;
    if (const Theme::Style* ofElement = theme_.FindStyle(element.name)) style = *ofElement;
    if (const auto names = TakeAttribute(element, "style")) {
      At(names->place, [&] { Append(style, theme_.StylesNamed(names->value)); });
    }
    // Ids in a style are looked up in the file where the styled element stands.
    for (Attribute& attribute : style) attribute.scope = element.scopes.front();
    Append(style, std::move(element.attributes));
    element.attributes = std::move(style);
    return element;
  }

  Assets& assets_ = Service<Assets>();
  const Theme& theme_ = assets_.GetTheme();
  IdScope nextScope_ = 0;
  int elements_ = 0;
};

}  // namespace

bool NamesComponent(const Element& element) {
  return std::isupper(static_cast<unsigned char>(element.name[0]));
}

Element Expand(const Element& written) {
  return Expander().ExpandTop(written);
}

}  // namespace vorn
