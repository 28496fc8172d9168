# Plays SCRIPT on new DATA, with these OPTIONS. Fails if the script does not reach its end, or if the game
# logs an error.
file(REMOVE_RECURSE ${DATA})
file(MAKE_DIRECTORY build/pictures)
execute_process(COMMAND ${GAME} ${OPTIONS} --data ${DATA} --seed 7 --drive ${SCRIPT}
                RESULT_VARIABLE result OUTPUT_VARIABLE output ERROR_VARIABLE errors)
string(REGEX MATCHALL "[^\n]*(error|exception):[^\n]*" complaints "${output}\n${errors}")
# An impatient player asks for the next screen again while it opens. The game refuses that and logs it, which
# is no error here.
list(FILTER complaints EXCLUDE REGEX "already active")
if(NOT result EQUAL 0 OR complaints)
  file(WRITE ${DATA}.log "${output}\n${errors}")
  execute_process(COMMAND tail -n 30 ${DATA}.log OUTPUT_VARIABLE end)
  list(JOIN complaints "\n" complaints)
  message(FATAL_ERROR "${complaints}\nThe whole story is in ${DATA}.log. It ends so:\n${end}")
endif()
