# The target "assets" fills data/ in the build folder, where the game finds it beside its program:
# pictures and sounds are made from their sources, fonts come from the system, text files are linked, so that an edited
# one counts at the next start.
set(DATA ${CMAKE_BINARY_DIR}/data)
# With checks the programs that make them take minutes.
set(ASSETS_FROM "" CACHE PATH "Another build folder, whose pictures and sounds serve this one, too")
set(FONT_FILES
  truetype/quicksand/Quicksand-Medium.ttf
  truetype/quicksand/Quicksand-Bold.ttf
  truetype/dejavu/DejaVuSans.ttf
  truetype/dejavu/DejaVuSans-Bold.ttf
  opentype/noto/NotoSansCJK-Regular.ttc)

set(COPIED_FONTS)
foreach(FILE ${FONT_FILES} fonts.json)
  get_filename_component(NAME ${FILE} NAME)
  set(SOURCE /usr/share/fonts/${FILE})
  if(NAME STREQUAL fonts.json)
    set(SOURCE ${CMAKE_SOURCE_DIR}/assets/fonts/fonts.json)
  endif()
  add_custom_command(OUTPUT ${DATA}/fonts/${NAME} DEPENDS ${SOURCE}
    COMMAND ${CMAKE_COMMAND} -E copy ${SOURCE} ${DATA}/fonts/${NAME})
  list(APPEND COPIED_FONTS ${DATA}/fonts/${NAME})
  if(NAME MATCHES "(.*)\\.ttf$")
    set(LETTERS ${DATA}/fonts/${CMAKE_MATCH_1}.letters)
    add_custom_command(OUTPUT ${LETTERS} DEPENDS ${SOURCE} draw_letters COMMAND draw_letters ${SOURCE} ${LETTERS})
    list(APPEND COPIED_FONTS ${LETTERS})
  endif()
endforeach()

if(ASSETS_FROM)
  add_custom_target(assets
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${DATA}
    COMMAND ${CMAKE_COMMAND} -E create_symlink ${ASSETS_FROM}/data ${DATA})
else()
  # All three programs pass over what has not changed.
  add_custom_target(assets
    COMMAND ${CMAKE_COMMAND} -E make_directory ${DATA}
    COMMAND ${CMAKE_COMMAND} -E create_symlink ${CMAKE_SOURCE_DIR}/assets/resources ${DATA}/resources
    COMMAND ${CMAKE_COMMAND} -E env ${LARGE_PAGES} $<TARGET_FILE:pack_pictures> ${CMAKE_SOURCE_DIR}/assets/pictures ${DATA}/pictures
    COMMAND make_sounds ${CMAKE_SOURCE_DIR}/assets/sounds ${DATA}/sounds
    COMMAND ${CMAKE_COMMAND} -E create_symlink ${CMAKE_SOURCE_DIR}/assets/packs.json ${DATA}/packs.json
    COMMAND make_packs ${DATA}/packs.json ${CMAKE_SOURCE_DIR}/assets/content ${DATA}/packs
    DEPENDS ${COPIED_FONTS} pack_pictures
    COMMENT "Making pictures and sounds"
    VERBATIM)
endif()

# Programs that draw.
foreach(PROGRAM game test_engine benchmark_engine test_core test_ui test_hidden_object test_story test_match3_view test_level_editor
        test_app benchmark_app)
  if(TARGET ${PROGRAM})
    add_dependencies(${PROGRAM} assets)
  endif()
endforeach()
