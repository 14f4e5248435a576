include(cmake/borders.cmake)
add_custom_target(tests)
set(TEST_ENVIRONMENT "LSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/tests/support/leaks.supp:print_suppressions=0"
    "TSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/tests/support/races.supp:print_suppressions=0")
add_custom_target(thread_tests)
add_custom_target(benchmarks)

# part(NAME FOLDER dir [EXCEPT dirs...] [NEEDS parts...] [LIBRARIES libs...] [THREADS] [TESTABLE] [TEST_PIECES n])
# Makes the folder's sources one object library: static libraries would drop classes that register themselves.
# tests/NAME becomes the program test_NAME, benchmarks/NAME the program benchmark_NAME. THREADS: the tests also run with
# thread checks. TESTABLE: test suites reach into it; only such parts are another build with the switch RIVET.
# TEST_PIECES: its tests take long, so they are dealt out to so many runs side by side.
function(part NAME)
  cmake_parse_arguments(ARG "THREADS;TESTABLE" "FOLDER;TEST_PIECES" "EXCEPT;NEEDS;LIBRARIES" ${ARGN})
  file(GLOB_RECURSE SOURCES CONFIGURE_DEPENDS ${ARG_FOLDER}/*.cpp)
  foreach(EXCLUDED ${ARG_EXCEPT})
    list(FILTER SOURCES EXCLUDE REGEX "^${CMAKE_SOURCE_DIR}/${EXCLUDED}/")
  endforeach()
  closure_of(CLOSURE "${ARG_NEEDS}" ${NAME})
  set_property(GLOBAL APPEND PROPERTY PARTS ${NAME})
  if(NOT SOURCES)
    # Whoever needs it may still include from what it stands on.
    set_property(GLOBAL PROPERTY CLOSURE_OF_${NAME} "${CLOSURE}")
    return()
  endif()
  list(PREPEND CLOSURE ${NAME})
  set_property(GLOBAL PROPERTY CLOSURE_OF_${NAME} "${CLOSURE}")

  add_library(${NAME} OBJECT ${SOURCES})
  set_target_properties(${NAME} PROPERTIES PART_LIBRARIES "${ARG_LIBRARIES}")
  target_include_directories(${NAME} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${NAME} PUBLIC ${ARG_LIBRARIES})
  foreach(NEEDED ${CLOSURE})
    if(NOT NEEDED STREQUAL NAME)
      # Usage requirements only; programs link the objects themselves.
      get_target_property(LIBRARIES ${NEEDED} PART_LIBRARIES)
      target_link_libraries(${NAME} PUBLIC ${LIBRARIES})
    endif()
  endforeach()
  if(RIVET AND ARG_TESTABLE)
    target_compile_definitions(${NAME} PRIVATE RIVET)
  endif()
  use_precompiled_header(${NAME})
  check_borders(${NAME} ${ARG_FOLDER} "${ARG_EXCEPT}" "${SOURCES}" "${CLOSURE}")

  part_programs(${NAME} test tests "GTest::gtest;GTest::gmock;GTest::gtest_main" "${CLOSURE}")
  part_programs(${NAME} benchmark benchmarks "benchmark::benchmark;benchmark::benchmark_main" "${CLOSURE}")
  if(TARGET benchmark_${NAME})
    add_dependencies(benchmarks benchmark_${NAME})
  endif()
  if(TARGET test_${NAME})
    set(RUNS ${NAME})
    if(ARG_TEST_PIECES)
      set(RUNS)
      foreach(PIECE RANGE 1 ${ARG_TEST_PIECES})
        list(APPEND RUNS ${NAME}_${PIECE})
      endforeach()
    endif()
    list(LENGTH RUNS COUNT)
    foreach(RUN ${RUNS})
      list(FIND RUNS ${RUN} INDEX)
      add_test(NAME ${RUN} COMMAND test_${NAME} --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
      set_tests_properties(${RUN} PROPERTIES
        ENVIRONMENT "${TEST_ENVIRONMENT};GTEST_TOTAL_SHARDS=${COUNT};GTEST_SHARD_INDEX=${INDEX}")
    endforeach()
    add_dependencies(tests test_${NAME})
    if(ARG_THREADS)
      set_tests_properties(${RUNS} PROPERTIES LABELS threads)
      add_dependencies(thread_tests test_${NAME})
    endif()
    if(ARG_TEST_PIECES)
      # What takes longest begins first.
      set_tests_properties(${RUNS} PROPERTIES COST 100)
    endif()
  endif()
endfunction()

# Everything that some parts stand on, themselves included. FOR is who needs them.
function(closure_of RESULT NEEDS FOR)
  get_property(PARTS GLOBAL PROPERTY PARTS)
  set(CLOSURE)
  foreach(NEEDED ${NEEDS})
    if(NOT NEEDED IN_LIST PARTS)
      message(FATAL_ERROR "${FOR} NEEDS \"${NEEDED}\", but no part above it in CMakeLists.txt has that name")
    endif()
    get_property(FURTHER GLOBAL PROPERTY CLOSURE_OF_${NEEDED})
    list(APPEND CLOSURE ${FURTHER})
  endforeach()
  list(REMOVE_DUPLICATES CLOSURE)
  set(${RESULT} "${CLOSURE}" PARENT_SCOPE)
endfunction()

# program(NAME SOURCES files... NEEDS parts...): a program of its own on top of some parts.
function(program NAME)
  cmake_parse_arguments(ARG "" "" "SOURCES;NEEDS" ${ARGN})
  closure_of(CLOSURE "${ARG_NEEDS}" ${NAME})
  add_executable(${NAME} ${ARG_SOURCES})
  target_link_libraries(${NAME} PRIVATE ${CLOSURE})
  use_precompiled_header(${NAME})
endfunction()

# Nine tenths of a program are symbols: debuggers find them in the file beside it.
function(separate_symbols NAME)
  if(SANITIZE OR NOT CMAKE_OBJCOPY)
    return()
  endif()
  set(FILE $<TARGET_FILE:${NAME}>)
  add_custom_command(TARGET ${NAME} POST_BUILD
    COMMAND ${CMAKE_OBJCOPY} --only-keep-debug ${FILE} ${FILE}.debug
    COMMAND ${CMAKE_OBJCOPY} --strip-all --add-gnu-debuglink=${FILE}.debug ${FILE})
endfunction()

function(part_programs NAME KIND FOLDER LIBRARIES CLOSURE)
  file(GLOB_RECURSE SOURCES CONFIGURE_DEPENDS ${FOLDER}/${NAME}/*.cpp)
  if(NOT SOURCES)
    return()
  endif()
  add_executable(${KIND}_${NAME} ${SOURCES})
  target_link_libraries(${KIND}_${NAME} PRIVATE ${CLOSURE} ${LIBRARIES})
  target_include_directories(${KIND}_${NAME} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  use_precompiled_header(${KIND}_${NAME})
endfunction()

# Files that can't share a group: what they bring into their whole file would mean something else in the next one. Those
# that bring in all names of an enumeration are found by it.
set(NEVER_GROUPED
  src/backend/services/community/gm_leaderboard_service.cpp
  src/backend/services/community/gm_promo_code_service.cpp
  src/backend/services/consent/consent_merge.cpp
  src/backend/services/consent/gm_consent_service.cpp
  src/backend/transport/connectivity_service.cpp
  src/backend/transport/data_store.cpp
  src/backend/transport/http_request_builder.cpp
  src/board/view/actions/swap_view_actions.cpp
  src/content/dlc/files/known_lists.cpp
  src/core/persistence/savemodels/cached_progress_model_provider.cpp
  src/economy/resources/cumulative_resource_controller.cpp
  src/engine/animation/clip.cpp
  src/engine/base/resources.cpp
  src/engine/base/storage/player_files.cpp
  src/engine/base/worker_pool.cpp
  src/ui/text/text_animators.cpp)
file(GLOB_RECURSE GROUPABLE RELATIVE ${CMAKE_SOURCE_DIR} src/*.cpp tests/*.cpp)
foreach(FILE ${GROUPABLE})
  file(STRINGS ${FILE} BRINGS_NAMES REGEX "^using enum" LIMIT_COUNT 1)
  if(BRINGS_NAMES)
    list(APPEND NEVER_GROUPED ${FILE})
  endif()
endforeach()

# Tests spend most of their time in these, so checked builds optimise them all the same.
set(BUSY_PARTS engine_base engine board)

# One compiled header serves every target.
function(use_precompiled_header NAME)
  if(GROUPED)
    set(GROUP 24)
    # What comes last must keep all cores busy to the end.
    if(NAME MATCHES "app$|autotest$|debug_menu$")
      set(GROUP 8)
    endif()
    set_target_properties(${NAME} PROPERTIES UNITY_BUILD ON UNITY_BUILD_BATCH_SIZE ${GROUP})
    set_source_files_properties(${NEVER_GROUPED} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
  endif()
  # A header's users must be optimised as it is.
  if(SANITIZE AND NAME IN_LIST BUSY_PARTS)
    target_compile_options(${NAME} PRIVATE -O1)
    target_precompile_headers(${NAME} REUSE_FROM precompiled_busy)
  else()
    target_precompile_headers(${NAME} REUSE_FROM precompiled)
  endif()
endfunction()

file(WRITE ${CMAKE_BINARY_DIR}/precompiled.cpp "// Only carries the precompiled header.\n")
function(precompiled_header NAME)
  add_library(${NAME} OBJECT ${CMAKE_BINARY_DIR}/precompiled.cpp)
  target_include_directories(${NAME} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${NAME} PUBLIC fmt::fmt Threads::Threads)
  target_precompile_headers(${NAME} PUBLIC
    <algorithm> <array> <chrono> <functional> <map> <memory> <optional> <string> <string_view> <unordered_map> <vector>
    <fmt/format.h> ${CMAKE_SOURCE_DIR}/src/engine/base/json_mapping.h)
endfunction()
precompiled_header(precompiled)
if(SANITIZE)
  precompiled_header(precompiled_busy)
  target_compile_options(precompiled_busy PRIVATE -O1)
endif()
