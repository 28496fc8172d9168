# What a source includes takes longer to compile than the source itself. So some forty files of a library are compiled
# as one, which is why names in unnamed namespaces must differ within it. Whoever works on a single one for long turns
# this off.
option(CMAKE_UNITY_BUILD "Compile some forty files as one" ON)
set(CMAKE_UNITY_BUILD_BATCH_SIZE 40)

# vantrel_library(game/events USES game/people)
#
# gives the library game_events, of all .cpp files below that folder, and the program game_events_test, of the files
# there that are called *_test.cpp. What only the tests need stands under TEST_USES, and a folder below that is another
# library under WITHOUT.
function(vantrel_library folder)
  cmake_parse_arguments(ARG "" "" "USES;TEST_USES;LINKS;WITHOUT" ${ARGN})
  string(REPLACE "/" "_" target ${folder})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${folder}/*.cpp)
  foreach(other ${ARG_WITHOUT})
    list(FILTER sources EXCLUDE REGEX "/${folder}/${other}/")
  endforeach()
  set(tests ${sources})
  list(FILTER sources EXCLUDE REGEX "(_test|_bench|/main)\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")

  string(REPLACE "/" "_" uses "${ARG_USES}")
  string(REPLACE "/" "_" test_uses "${ARG_TEST_USES}")
  add_library(${target} STATIC ${sources})
  if(NOT folder STREQUAL "engine")
    # What is dear in a frame lies in the engine; the rest compiles in a fifth less time so.
    target_compile_options(${target} PRIVATE -O1)
  endif()
  target_include_directories(${target} PUBLIC ${PROJECT_SOURCE_DIR})
  target_link_libraries(${target} PUBLIC vantrel_settings ${uses} ${ARG_LINKS})

  if(tests)
    add_executable(${target}_test ${tests})
    target_link_libraries(${target}_test PRIVATE ${target} ${test_uses} test_support GTest::gmock)
    add_dependencies(${target}_test content)  # many read the game's own
    # A test runs for moments, and compiles for seconds.
    target_compile_options(${target}_test PRIVATE -O0)
    add_test(NAME ${target} COMMAND ${target}_test WORKING_DIRECTORY ${PROJECT_BINARY_DIR})
  endif()
endfunction()
