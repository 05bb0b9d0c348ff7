# What ./test builds and runs. Each test is a process of its own, so a crash costs one test.
find_package(GTest REQUIRED)
include(GoogleTest)

function(add_test_program name folder)
  add_program(${name} ${folder} ${ARGN} GTest::gtest_main GTest::gmock)
  target_compile_options(${name} PRIVATE -O0)  # The tests themselves build in half the time.
  gtest_discover_tests(${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 120
                       NO_PRETTY_VALUES TEST_FILTER "-*DISABLED_*")
endfunction()

add_test_program(engine_tests tests/engine engine fingers)
add_test_program(game_tests tests/game engine game fingers game_steps)
target_precompile_headers(engine_tests PRIVATE <tests/precompiled.h>)
target_precompile_headers(game_tests PRIVATE <tests/game/precompiled.h>)

# The game's tests compile and use what each of the generators writes.
set(generated ${CMAKE_BINARY_DIR}/generated)
set(generated_files wind_speed_attribute sprite_attribute_handler death_attribute_handler uidattribute_handler
                    offer_attribute_handler device_attribute_handler gun_heat_attribute gun_heat_attribute_handler)
list(TRANSFORM generated_files PREPEND ${generated}/)
list(TRANSFORM generated_files APPEND .h OUTPUT_VARIABLE generated_headers)
list(TRANSFORM generated_files APPEND .cpp OUTPUT_VARIABLE generated_sources)
add_custom_command(
  OUTPUT ${generated_headers} ${generated_sources}
  COMMAND generate class ${generated} WindSpeedAttribute FloatAttribute
  COMMAND generate handler ${generated} SpriteAttribute game::Generated
  COMMAND generate handler ${generated} DeathAttribute game::Generated
  COMMAND generate handler ${generated} UIDAttribute game::Generated
  COMMAND generate handler ${generated} OfferAttribute game::Generated
  COMMAND generate handler ${generated} DeviceAttribute Experimental::Generated
  COMMAND generate simple ${generated} GunHeatAttribute FloatAttribute float
  DEPENDS generate
  WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  COMMENT "Generating attributes")
target_sources(game_tests PRIVATE ${generated_headers} ${generated_sources})
set_property(SOURCE tests/game/devtools/generated_code_test.cpp PROPERTY INCLUDE_DIRECTORIES ${generated})

# The examples of docs/ are built into this program alone. It brings its own content folder, which has them added.
# Whoever follows the walkthrough has files of the same names in the game: they take the place of the examples.
file(GLOB_RECURSE examples CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/docs/examples docs/examples/*.cpp)
foreach(example ${examples})
  if(NOT EXISTS ${CMAKE_SOURCE_DIR}/${example})
    list(APPEND example_sources docs/examples/${example})
  endif()
endforeach()
add_executable(example_tests ${example_sources} tests/game/game_test.cpp tests/game/items/catalogue_test.cpp
               "$<FILTER:$<TARGET_OBJECTS:engine>,EXCLUDE,content_folder>")
target_link_libraries(example_tests PRIVATE parapet_options game fingers game_steps GTest::gtest_main GTest::gmock)
add_dependencies(example_tests sprites)
target_include_directories(example_tests SYSTEM PRIVATE docs/examples)  # It is searched after the game.
target_compile_options(example_tests PRIVATE -O0)
target_precompile_headers(example_tests REUSE_FROM game_tests)
gtest_discover_tests(example_tests WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 120
                     TEST_PREFIX examples/)

add_custom_target(tests)
add_dependencies(tests parapet engine_tests game_tests example_tests)

if(CMAKE_CXX_FLAGS MATCHES "-fsanitize=address")
  foreach(program parapet engine_tests game_tests example_tests)
    target_sources(${program} PRIVATE tests/sanitizers.cpp)
  endforeach()
endif()

function(add_check name)
  add_test(NAME ${name} COMMAND ${ARGN} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
endfunction()

set(parapet $<TARGET_FILE:parapet>)
add_check(check/floors python3 tools/check_floors.py)
add_check(check/paths python3 tools/check_paths.py)
add_check(check/quotes python3 tools/check_quotes.py)
add_check(check/generators tests/generated.sh $<TARGET_FILE:generate>)
add_check(check/content ${parapet} --check-content)
add_check(check/broken_content tests/broken_content.sh ${parapet})
add_check(check/drawing ${parapet} --headless --seconds 0.4 --show samples/range --picture /dev/null)
add_check(check/repeatable tests/repeatable.sh ${parapet})
add_check(check/second_start tests/second_start.sh ${parapet})

# The long forms of some tests run only when they are named: `./test long/`. GoogleTest knows them as disabled.
function(add_long_test name filter)
  foreach(slice RANGE 7)
    add_test(NAME long/${name}/${slice} CONFIGURATIONS long WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
             COMMAND game_tests --gtest_also_run_disabled_tests --gtest_filter=${filter})
    set_tests_properties(long/${name}/${slice} PROPERTIES
                         ENVIRONMENT "GTEST_TOTAL_SHARDS=8;GTEST_SHARD_INDEX=${slice}" TIMEOUT 14400)
  endforeach()
endfunction()
add_long_test(random_fingers DISABLED_Long/RandomFingersTest.*)
add_long_test(killed_career DISABLED_Long/KilledCareerTest.*)
add_long_test(full_disk DISABLED_Long/FullDiskCareerTest.*)
add_long_test(damaged_saves */DamagedSavesTest.DISABLED_*:DISABLED_Long/ScrambledSavesTest.*)

# Each finger script of tests/runs is a test, such as runs/first_duel.
file(GLOB scripts CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/tests tests/runs/*.txt tests/runs/samples/*.txt)
foreach(script ${scripts})
  string(REGEX REPLACE "\\.txt$" "" name ${script})
  add_check(${name} tests/whole_run.sh ${parapet} tests/${script})
endforeach()
