# Checks that includes only point down: from an area of the project to those below it, and in the game from
# wing to wing.
#   cmake -P cmake/check_order.cmake
# Tests may look wherever they want.
set(order engine framework game/ground game/player game/goods game/level game/lobby game/people game/pastimes
    game/events game/shell content standin tools apps)
set(areas "engine|framework|game|content|standin|tools|apps")

file(GLOB_RECURSE sources RELATIVE ${CMAKE_CURRENT_LIST_DIR}/.. ${CMAKE_CURRENT_LIST_DIR}/../*.h
     ${CMAKE_CURRENT_LIST_DIR}/../*.cpp)
list(FILTER sources INCLUDE REGEX "^(${areas})/")
list(FILTER sources EXCLUDE REGEX "_(test|bench)\\.cpp$|_fixture\\.h$")
list(LENGTH sources count)
if(count LESS 100)
  message(FATAL_ERROR "Only ${count} sources were found.")
endif()

function(place_of file result)
  string(REGEX MATCH "^(game/)?[a-z]+" area ${file})
  list(FIND order ${area} place)
  if(place EQUAL -1)
    message(SEND_ERROR "${file} lies outside all areas of the house.")
  endif()
  set(${result} ${place} PARENT_SCOPE)
endfunction()

foreach(source ${sources})
  place_of(${source} own)
  file(STRINGS ${CMAKE_CURRENT_LIST_DIR}/../${source} includes REGEX "^#include \"(${areas})/")
  foreach(line ${includes})
    string(REGEX REPLACE "^#include \"(.*)\".*" "\\1" target ${line})
    place_of(${target} other)
    if(other GREATER own)
      message(SEND_ERROR "${source} includes ${target}, which lies above it.")
    endif()
  endforeach()
endforeach()
