# What a source includes takes longer to compile than the source itself. So a few of a folder are compiled as one,
# which is why names in their unnamed namespaces must differ.
set(VANTREL_TOGETHER 5 CACHE STRING "How many sources are compiled as one; 1 for whoever works on a single one")

# Puts in place of the listed sources the files that include them.
function(vantrel_join list name)
  list(LENGTH ${list} count)
  math(EXPR parts "(${count} + ${VANTREL_TOGETHER} - 1) / ${VANTREL_TOGETHER}")
  if(parts EQUAL count)
    return()
  endif()
  set(joined)
  foreach(part RANGE 1 ${parts})
    math(EXPR begin "${count} * (${part} - 1) / ${parts}")
    math(EXPR size "${count} * ${part} / ${parts} - ${begin}")
    list(SUBLIST ${list} ${begin} ${size} members)
    string(REPLACE "${PROJECT_SOURCE_DIR}/" "" text "${members}")
    list(TRANSFORM text PREPEND "#include \"")
    list(TRANSFORM text APPEND "\"\n")
    set(file ${CMAKE_CURRENT_BINARY_DIR}/${name}_${part}.cpp)
    string(CONCAT text ${text})
    file(CONFIGURE OUTPUT ${file} CONTENT "${text}" @ONLY)
    set_source_files_properties(${file} PROPERTIES OBJECT_DEPENDS "${members}")
    list(APPEND joined ${file})
  endforeach()
  set(${list} ${joined} PARENT_SCOPE)
endfunction()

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
    vantrel_join(sources sources)
    add_library(${target} STATIC ${sources})
    set(scope PUBLIC)
  else()
    add_library(${target} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${target} ${scope} ${PROJECT_SOURCE_DIR})
  target_link_libraries(${target} ${scope} vantrel_settings ${uses} ${ARG_LINKS})

  if(tests)
    vantrel_join(tests tests)
    add_executable(${target}_test ${tests})
    target_link_libraries(${target}_test PRIVATE ${target} ${test_uses} test_support GTest::gmock)
    # A test runs for moments, and compiles for seconds.
    target_compile_options(${target}_test PRIVATE -O0)
    add_test(NAME ${target} COMMAND ${target}_test WORKING_DIRECTORY ${PROJECT_BINARY_DIR})
  endif()
endfunction()
