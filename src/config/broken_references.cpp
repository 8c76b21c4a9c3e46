/*
 * Checks that the ids a record refers to exist in the game config. Both are turned into JSON
 * first. ReferenceWalk gathers the ids of every table, then goes through the record with its
 * schema as the guide, from Run() down through Walk() and WalkOwnFields() to Check() and
 * CheckId(). On the way record_ and the path keep track of the place, for the report.
 */
#include "config/broken_references.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "config/game_data.h"
#include "records/record.h"

namespace vorn {
namespace {

using Json = nlohmann::ordered_json;
using veskel::Field;
using veskel::RecordType;
using veskel::Reference;

const RecordType& Database() {
  return config::GameConfig::kType;
}

std::string IdOf(const Json& record) {
  return record.value("id", std::string());
}

// Walks the JSON form and the schema side by side. What the JSON leaves out has its default.
class ReferenceWalk {
 public:
  // ids_ has the same order as the schema's tables, because CheckId() uses Reference::table as its
  // index. A table missing from the JSON keeps an empty set, so any id looked up in it is broken.
  explicit ReferenceWalk(const Json& config) {
    ids_.resize(Database().tables.size());
    for (size_t i = 0; i < ids_.size(); ++i) {
      const auto table = config.find(Database().tables[i].list->name);
      if (table == config.end()) continue;
      for (const Json& record : *table) ids_[i].insert(IdOf(record));
    }
  }

  std::vector<BrokenReference> Run(const RecordType& type, const Json& whole) {
    for (const Field& field : type.fields) {
      const auto value = whole.find(field.name);
      if (value == whole.end() || field.form != veskel::Form::Record) continue;
      // A single record is wrapped in an array so that one loop serves both forms.
      for (const Json& record : value->is_array() ? *value : Json::array({*value})) {
        record_ = std::string(field.name);
        if (value->is_array()) record_ += " " + IdOf(record);
        Walk(*field.record, record, "");
      }
    }
    // Gives the list away, so a walk is good for one run.
    return std::move(broken_);
  }

 private:
  // Goes through the fields of the declared type, then those of the kind that "_type" names. If no
  // kind matches, the declared type's fields are all that is checked.
  void Walk(const RecordType& type, const Json& record, const std::string& path) {
    WalkOwnFields(type, record, path);
    const std::string name = record.value("_type", std::string());
    for (const RecordType* kind : type.kinds) {
      if (kind->name == name) WalkOwnFields(*kind, record, path);
    }
  }

  void WalkOwnFields(const RecordType& type, const Json& record, const std::string& path) {
    for (const Reference& reference : type.references) Check(type, reference, record, path);
    for (const Field& field : type.fields) {
      if (!field.Is(Field::Links)) continue;
      if (field.form == veskel::Form::Base) {
        // The path stays the same, as the base's fields stand directly in this record.
        WalkOwnFields(*field.record, record, path);  // the JSON form has no block for them
        continue;
      }
      const auto value = record.find(field.name);
      if (value == record.end()) continue;
      // For a building_id inside items, the path grows from "" to "items." here, and Check() adds
      // the field's name to give "items.building_id".
      const std::string below = path + std::string(field.name) + ".";
      if (!value->is_array()) {
        Walk(*field.record, *value, below);
      } else {
        for (const Json& element : *value) Walk(*field.record, element, below);
      }
    }
  }

  void Check(const RecordType& type, const Reference& reference, const Json& record,
             const std::string& path) {
    // ids_ knows the game config's tables and no others.
    if (reference.database != &Database()) return;
    // Dereferenced unchecked: the schema must have a field at the offset of every reference.
    const Field& field = *std::ranges::find(type.fields, reference.idOffset, &Field::offset);
    const auto value = record.find(field.name);
    if (field.Is(Field::Repeated)) {
      if (value == record.end()) return;
      for (const Json& id : *value) CheckId(reference, path + std::string(field.name), id);
    } else {
      // A field left out still refers to something if its default isn't empty. An empty id means
      // no reference here, whereas in a repeated field it is looked up like the others.
      const std::string id =
          value == record.end() ? std::string(field.defaultText) : value->get<std::string>();
      if (!id.empty()) CheckId(reference, path + std::string(field.name), id);
    }
  }

  void CheckId(const Reference& reference, std::string field, std::string id) {
    if (ids_[reference.table].contains(id)) return;
    broken_.push_back({record_, std::move(field), std::move(id)});
  }

  std::vector<std::set<std::string>> ids_;  // of each table
  std::string record_;                      // that is being walked
  std::vector<BrokenReference> broken_;
};

}  // namespace

std::vector<BrokenReference> FindBrokenReferences(const GameData& data) {
  // The cast comes before the pointer turns into void*, since it will be read as a GameConfig,
  // whose address inside GameData needn't be the same.
  return FindBrokenReferences(data, Database(), static_cast<const config::GameConfig*>(&data));
}

std::vector<BrokenReference> FindBrokenReferences(const GameData& data, const RecordType& type,
                                                  const void* record) {
  const Json config = Json::parse(veskel::ToJson<config::GameConfig>(data));
  return ReferenceWalk(config).Run(type, Json::parse(veskel::RecordToJson(type, record)));
}

}  // namespace vorn
