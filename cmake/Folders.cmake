# One folder is one library: its .cpp files make the library, its *_test.cpp files make its test program.
#
#   vantrel_folder(engine/scene USES engine/base engine/records LINKS Freetype::Freetype)
#
# gives the library engine_scene and, when there are tests, the program engine_scene_test.
function(vantrel_folder folder)
  cmake_parse_arguments(ARG "" "" "USES;LINKS" ${ARGN})
  string(REPLACE "/" "_" target ${folder})
  file(GLOB sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${folder}/*.cpp)
  set(tests ${sources})
  list(FILTER sources EXCLUDE REGEX "_(test|bench)\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")

  string(REPLACE "/" "_" uses "${ARG_USES}")
  if(sources)
    add_library(${target} STATIC ${sources})
    set(scope PUBLIC)
  else()
    add_library(${target} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${target} ${scope} ${PROJECT_SOURCE_DIR})
  target_link_libraries(${target} ${scope} vantrel_settings ${uses} ${ARG_LINKS})

  if(tests)
    add_executable(${target}_test ${tests})
    target_link_libraries(${target}_test PRIVATE ${target} test_support GTest::gmock)
    add_test(NAME ${target} COMMAND ${target}_test WORKING_DIRECTORY ${PROJECT_BINARY_DIR})
  endif()
endfunction()
