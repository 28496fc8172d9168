# What a source includes takes longer to compile than the source itself. So a folder is compiled as one source, which
# is why names in unnamed namespaces must differ within it. Whoever works on a single one for long turns this off.
option(CMAKE_UNITY_BUILD "Compile each folder as one source" ON)
set(CMAKE_UNITY_BUILD_BATCH_SIZE 0)

# One folder is one library: its .cpp files make the library, its *_test.cpp files make its test program.
#
#   vantrel_folder(engine/scene USES engine/base engine/records LINKS Freetype::Freetype)
#
# gives the library engine_scene and, when there are tests, the program engine_scene_test. What only the tests
# need stands under TEST_USES.
function(vantrel_folder folder)
  cmake_parse_arguments(ARG "" "" "USES;TEST_USES;LINKS" ${ARGN})
  string(REPLACE "/" "_" target ${folder})
  file(GLOB sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${folder}/*.cpp)
  set(tests ${sources})
  list(FILTER sources EXCLUDE REGEX "_(test|bench)\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")

  string(REPLACE "/" "_" uses "${ARG_USES}")
  string(REPLACE "/" "_" test_uses "${ARG_TEST_USES}")
  if(sources)
    add_library(${target} STATIC ${sources})
    set(scope PUBLIC)
  else()
    add_library(${target} INTERFACE)
    set(scope INTERFACE)
  endif()
  if(sources AND NOT folder MATCHES "^engine/")
    # What is dear in a frame lies in the engine; the rest compiles in a fifth less time so.
    target_compile_options(${target} PRIVATE -O1)
  endif()
  target_include_directories(${target} ${scope} ${PROJECT_SOURCE_DIR})
  target_link_libraries(${target} ${scope} vantrel_settings ${uses} ${ARG_LINKS})

  if(tests)
    add_executable(${target}_test ${tests})
    target_link_libraries(${target}_test PRIVATE ${target} ${test_uses} test_support GTest::gmock)
    # A test runs for moments, and compiles for seconds.
    target_compile_options(${target}_test PRIVATE -O0)
    add_test(NAME ${target} COMMAND ${target}_test WORKING_DIRECTORY ${PROJECT_BINARY_DIR})
  endif()
endfunction()
