# Headers take longer to compile than the sources that include them, so some forty sources of a library are
# compiled as one. That is why names in unnamed namespaces must differ within a library.
option(CMAKE_UNITY_BUILD "Compile some forty files as one" ON)
set(CMAKE_UNITY_BUILD_BATCH_SIZE 40)
set(VANTREL_ALONE "" CACHE STRING "Sources that are compiled by themselves, such as game/events/symbols/yin_yang_popup;engine/ui")

# vantrel_library(game/events USES game/people)
#
# makes a library and its tests of all sources below a folder: game_events, and the program game_events_test of those
# called *_test.cpp. A main.cpp and benchmarks (*_bench.cpp) belong to neither.
#   USES       folders of the libraries that it needs
#   LINKS      targets of others that it needs
#   TEST_USES  folders of the libraries that only its tests need
#   WITHOUT    folders below this one that are libraries of their own
function(vantrel_library folder)
  cmake_parse_arguments(ARG "" "" "USES;LINKS;TEST_USES;WITHOUT" ${ARGN})
  string(REPLACE "/" "_" target ${folder})
  string(REPLACE "/" "_" uses "${ARG_USES}")
  string(REPLACE "/" "_" test_uses "${ARG_TEST_USES}")

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${folder}/*.cpp)
  foreach(other ${ARG_WITHOUT})
    list(FILTER sources EXCLUDE REGEX "/${folder}/${other}/")
  endforeach()
  set(tests ${sources})
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  list(FILTER sources EXCLUDE REGEX "(_test|_bench|/main)\\.cpp$")

  foreach(path ${VANTREL_ALONE})
    set(alone ${sources} ${tests})
    list(FILTER alone INCLUDE REGEX "^${PROJECT_SOURCE_DIR}/${path}")
    set_source_files_properties(${alone} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
  endforeach()

  add_library(${target} STATIC ${sources})
  if(NOT folder STREQUAL "engine")
    # The engine's speed decides how long a frame takes. The rest is optimised less, and compiles a fifth
    # faster.
    target_compile_options(${target} PRIVATE $<$<CONFIG:RelWithDebInfo>:-O1>)
  endif()
  target_include_directories(${target} PUBLIC ${PROJECT_SOURCE_DIR})
  target_link_libraries(${target} PUBLIC vantrel_settings ${uses} ${ARG_LINKS})

  if(tests)
    add_executable(${target}_test ${tests})
    target_link_libraries(${target}_test PRIVATE ${target} ${test_uses} test_support GTest::gmock)
    add_dependencies(${target}_test content)  # many read the game's own
    # A test runs for moments, but its compiler would optimise for seconds.
    target_compile_options(${target}_test PRIVATE -O0)
    add_test(NAME ${target} COMMAND ${target}_test WORKING_DIRECTORY ${PROJECT_BINARY_DIR})
  endif()
endfunction()
