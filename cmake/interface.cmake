# What the demo's interface needs that isn't text: atlases from folders of SVG files, and fonts from
# Debian's packages.

pkg_check_modules(SVG REQUIRED IMPORTED_TARGET librsvg-2.0 libpng)
# Its -pthread would not go with the headers that were compiled ahead.
set_target_properties(PkgConfig::SVG PROPERTIES INTERFACE_COMPILE_OPTIONS "")
add_program(tools/atlas_packer system pugixml::pugixml PkgConfig::SVG)

set(interface_files "")
set(assets ${RESOURCES_DIR}/assets)

foreach(atlas ui/sprites samples/buildings)
  file(GLOB pictures CONFIGURE_DEPENDS ${demo}/assets/${atlas}/*.svg)
  add_custom_command(
    OUTPUT ${assets}/${atlas}.xml ${assets}/${atlas}_sheet.png
    COMMAND atlas_packer ${demo}/assets ${assets} ${atlas}
    DEPENDS atlas_packer ${pictures}
    COMMENT "Packing ${atlas}")
  list(APPEND interface_files ${assets}/${atlas}.xml)
endforeach()

foreach(font play/Play-Bold lato/Lato-Regular)
  get_filename_component(name ${font} NAME)
  configure_file(/usr/share/fonts/truetype/${font}.ttf ${assets}/fonts/${name}.ttf COPYONLY)
endforeach()

add_custom_target(demo_interface DEPENDS ${interface_files})
add_dependencies(demo demo_interface)
