# The two steps of the asset packer; tools/asset_packer/README.md tells what they do.

set(asset_list ${demo}/bundles.xml)
set(unpacked ${CMAKE_BINARY_DIR}/assets)
set(packer ${CMAKE_BINARY_DIR}/asset_packer)

# What an older packer has made is forgotten.
file(GLOB makers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/asset_packer/make_assets/*.cpp)
add_custom_command(
  OUTPUT ${packer}/makers.stamp
  COMMAND rm -rf ${packer}/made
  COMMAND mkdir -p ${packer}
  COMMAND touch ${packer}/makers.stamp
  DEPENDS ${makers} VERBATIM)

# It takes a moment only and runs with each build, so it also notices a file that is new or gone.
add_custom_target(made_assets ALL
  COMMAND make_assets --list ${asset_list} --sources ${demo}/assets --assets ${unpacked}
          --made ${packer}/made --stamp ${packer}/made.stamp
  DEPENDS ${packer}/makers.stamp
  BYPRODUCTS ${packer}/made.stamp
  COMMENT "Making the assets" VERBATIM)

add_custom_command(
  OUTPUT ${packer}/packed.stamp
  COMMAND pack_assets --list ${asset_list} --assets ${unpacked} --resources ${RESOURCES_DIR}
          --content ${CMAKE_BINARY_DIR}/content
  COMMAND touch ${packer}/packed.stamp
  DEPENDS pack_assets ${asset_list} ${packer}/made.stamp ${RESOURCES_DIR}/gameconfig
          ${RESOURCES_DIR}/appConfig
  COMMENT "Checking and packing the assets" VERBATIM)
add_custom_target(packed_assets ALL DEPENDS ${packer}/packed.stamp)
add_dependencies(packed_assets made_assets demo)
