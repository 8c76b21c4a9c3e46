/*
 * Turns a shader's source into GLSL line by line, and gathers its properties, keywords and drawing
 * state on the way. ReadBytes passes each line to Translate, which hands the special ones to
 * ReadProperty, Include or ReadPragma and keeps the rest as they are. What comes back takes up one
 * line, except for an include, so that the compiler's line numbers fit the source.
 */
#include "engine/drawing/materials/shader.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

#include "engine/assets/assets.h"
#include "engine/drawing/textures/texture.h"
#include "engine/scene/scene.h"
#include "engine/templates/setting_text.h"

namespace vorn {

REGISTER_ASSET(Shader, ".glsl");

void Shader::ReadBytes(std::string_view bytes) {
  for (int number = 1; !bytes.empty(); ++number) {
    const std::string_view line = bytes.substr(0, bytes.find('\n'));
    // Drops the line break too; the last line may have none, hence the min.
    bytes.remove_prefix(std::min(line.size() + 1, bytes.size()));
    At({Name() + ".glsl", number}, [&] { code += Translate(line, number) + '\n'; });
  }
  // Looks for this exact spelling, in included code as well.
  usesTime_ = code.find("uniform float time;") != code.npos;
}

std::string Shader::Translate(std::string_view line, int number) {
  std::string_view rest = line.substr(0, line.find("//"));
  if (TakeWord(rest, "property")) return ReadProperty(rest);
  if (TakeWord(rest, "#include")) return fmt::format("{}#line {}", Include(rest), number + 1);
  // An ordinary line is returned whole, with its comment; only `rest` was cut.
  if (!TakeWord(rest, "#pragma")) return std::string(line);
  ReadPragma(rest);
  return "";
}

void Shader::ReadPragma(std::string_view text) {
  const std::vector<std::string_view> words = Words(text);
  if (words.size() < 2) throw Mistake("a #pragma has a name and a value");
  if (words[0] == "queue") {
    ParseSetting(words[1], queue);
  } else if (words[0] == "blend") {
    ParseSetting(words[1], blend);
  } else if (words[0] == "depth") {
    ParseSetting(words[1], depth);
  } else if (words[0] == "cull") {
    ParseSetting(words[1], cull);
  } else if (words[0] == "repeat") {
    // Several of these add up, as do keywords, while for the other names the last one counts.
    repeated.insert(repeated.end(), words.begin() + 1, words.end());
  } else if (words[0] == "keywords") {
    keywords.insert(keywords.end(), words.begin() + 1, words.end());
    // GlShader takes the set of keywords as bits of a uint32_t.
    if (keywords.size() > kMaxKeywords) {
      throw Mistake(fmt::format("more than {} keywords", kMaxKeywords));
    }
  } else {
    throw Mistake(fmt::format("there is no #pragma {}", words[0]));
  }
}

std::string Shader::ReadProperty(std::string_view text) {
  text = text.substr(0, text.find(';'));
  const size_t equals = text.find('=');
  // Without a default `equals` is npos, and substr takes all of the text.
  const std::vector<std::string_view> words = Words(text.substr(0, equals));
  if (words.size() != 2) throw Mistake("a property has a type and a name");
  const std::string_view type = words[0], name = words[1];
  std::string declaration = fmt::format("uniform {} {};", type, name);

  // Starts as a Vector4, the variant's first type, which is right for float and vec4.
  Properties::Value value;
  if (type == "sampler2D") {
    value = Handle<const Texture>();
    defaults.Set(TilingOf(name), Vector4{1, 1, 0, 0});
    // On the same line as the sampler, or all later line numbers would shift.
    declaration += fmt::format(" uniform vec4 {};", TilingOf(name).Text());
  } else if (type == "mat4") {
    value = Matrix4();
  } else if (type != "float" && type != "vec4") {
    throw Mistake(fmt::format("no property can be a {}", type));
  }
  // Here `value` is the sample that tells the type. A mat4 with a default therefore throws.
  if (equals != text.npos) value = ParseProperty(text.substr(equals + 1), value);
  defaults.Store(name, std::move(value));
  return declaration;
}

std::string Shader::Include(std::string_view quotedName) {
  const size_t open = quotedName.find('"'), close = quotedName.rfind('"');
  // Equal if there is no quote at all, both being npos, or just one.
  if (open == close) throw Mistake("an #include names a shader in quotes");
  const Shader& other =
      Service<Assets>().Load<Shader>(quotedName.substr(open + 1, close - open - 1));
  // Only the code is taken over, so properties or keywords would be lost.
  if (!other.defaults.IsEmpty() || !other.keywords.empty()) {
    throw Mistake("what is included has no properties and no keywords");
  }
  return other.code;
}

Properties::Value ParseProperty(std::string_view text, const Properties::Value& sample) {
  const std::vector<std::string_view> words = Words(text);
  if (words.empty()) throw Mistake("a value is missing");
  if (std::holds_alternative<Matrix4>(sample)) throw Mistake("only code can set a matrix");
  if (!std::holds_alternative<Vector4>(sample)) {
    return Handle<const Texture>(&Service<Assets>().Load<Texture>(words[0]));
  }
  // A colour starts with # or a letter, as in "gold"; "0.5 1 0 1" is read as numbers. The cast is
  // needed because isalpha is undefined for negative chars.
  if (words[0][0] != '#' && !std::isalpha(static_cast<unsigned char>(words[0][0]))) {
    return Parsed<Vector4>(text);
  }
  const Color color = Parsed<Color>(text);
  return Vector4{color.r, color.g, color.b, color.a};
}

}  // namespace vorn
