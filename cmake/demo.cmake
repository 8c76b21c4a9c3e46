# The demo game: what demo/ has as readable text becomes the resources that come with the program.

set(RESOURCES_DIR ${CMAKE_BINARY_DIR}/resources)
file(GLOB_RECURSE schema_files CONFIGURE_DEPENDS ${SCHEMA_DIR}/*.proto)

add_custom_target(demo ALL)

# The assets are linked file by file, so that an edit shows at once and generated files can stand
# among them.
set(asset_sources ${CMAKE_SOURCE_DIR}/demo/assets)
file(GLOB_RECURSE asset_files CONFIGURE_DEPENDS ${asset_sources}/*)
list(FILTER asset_files EXCLUDE REGEX "\\.svg$")
file(GLOB_RECURSE earlier_links ${RESOURCES_DIR}/assets/*)
foreach(link ${earlier_links})
  if(NOT EXISTS ${link})
    file(REMOVE ${link})
  endif()
endforeach()
foreach(asset ${asset_files})
  string(REPLACE ${asset_sources} ${RESOURCES_DIR}/assets link ${asset})
  get_filename_component(folder ${link} DIRECTORY)
  file(MAKE_DIRECTORY ${folder})
  file(CREATE_LINK ${asset} ${link} SYMBOLIC)
endforeach()

# It takes a moment only, and so runs with each build: a file that is gone may be missed too.
add_custom_target(checked_assets ALL COMMAND check_assets COMMENT "Checking the assets")

# add_resource(NAME MESSAGE PROTO TEXT...): the text files, each with a part of the message.
function(add_resource name message proto)
  file(GLOB texts CONFIGURE_DEPENDS ${ARGN})
  set(encode ${CMAKE_SOURCE_DIR}/demo/encode.sh)
  add_custom_command(
    OUTPUT ${RESOURCES_DIR}/${name}
    COMMAND bash ${encode} $<TARGET_FILE:protobuf::protoc> ${SCHEMA_DIR} com.tavrin.vorn.${message}
            ${proto} ${RESOURCES_DIR}/${name} ${texts}
    DEPENDS ${encode} ${schema_files} ${texts}
    COMMENT "Encoding ${name}")
  add_custom_target(demo_${name} DEPENDS ${RESOURCES_DIR}/${name})
  add_dependencies(demo demo_${name})
endfunction()

set(demo ${CMAKE_SOURCE_DIR}/demo)
add_resource(gameconfig config.GameConfig config/game.proto ${demo}/config/*.txtpb)
add_resource(langconfig langconfig.LangConfig config/lang.proto ${demo}/language/*.txtpb)
add_resource(NewsConfig newsconfig.NewsConfig config/news.proto ${demo}/news.txtpb)
add_resource(liveconfig liveconfig.LiveConfig config/live.proto ${demo}/live.txtpb)
add_resource(AssetBundlesConfig assetbundlesconfig.AssetBundlesConfig config/bundles.proto
             ${demo}/asset_bundles.txtpb)
add_resource(appConfig appconfig.AppConfigProto config/app.proto ${demo}/app.txtpb)
file(GLOB battles CONFIGURE_DEPENDS ${demo}/battles/*.txtpb)
foreach(battle ${battles})
  get_filename_component(name ${battle} NAME_WE)
  add_resource(${name}.battle validator.ReqValidateBattle net/validator.proto ${battle})
endforeach()

include(cmake/interface.cmake)

# Programs, tests and benchmarks find the resources beside their own folder.
get_property(targets DIRECTORY PROPERTY BUILDSYSTEM_TARGETS)
foreach(target ${targets})
  get_target_property(type ${target} TYPE)
  if(type STREQUAL EXECUTABLE AND NOT target MATCHES "^(schema_compiler|atlas_packer)$")
    add_dependencies(${target} demo)
  endif()
endforeach()
