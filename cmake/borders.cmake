# Checks at every build that the files of a part include only from parts it stands on (its NEEDS, and theirs).
function(check_borders NAME FOLDER EXCEPT SOURCES CLOSURE)
  file(GLOB_RECURSE FILES CONFIGURE_DEPENDS ${FOLDER}/*.h)
  foreach(EXCLUDED ${EXCEPT})
    list(FILTER FILES EXCLUDE REGEX "^${CMAKE_SOURCE_DIR}/${EXCLUDED}/")
  endforeach()
  list(APPEND FILES ${SOURCES})
  list(JOIN FILES "\n" LINES)
  set(BORDERS ${CMAKE_BINARY_DIR}/borders)
  file(CONFIGURE OUTPUT ${BORDERS}/${NAME}.files CONTENT "${LINES}\n" @ONLY)
  add_custom_command(OUTPUT ${BORDERS}/${NAME}.checked
    COMMAND ${CMAKE_SOURCE_DIR}/tools/check_borders ${CMAKE_SOURCE_DIR}/src ${BORDERS} ${CLOSURE}
    DEPENDS ${FILES} ${BORDERS}/${NAME}.files ${CMAKE_SOURCE_DIR}/tools/check_borders
    COMMENT "Checking what ${NAME} includes" VERBATIM)
  add_custom_target(borders_${NAME} DEPENDS ${BORDERS}/${NAME}.checked)
  add_dependencies(${NAME} borders_${NAME})
endfunction()
